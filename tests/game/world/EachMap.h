#pragma once

#include <gtest/gtest.h>

#include <string>

namespace game {

// For what has to hold on each map of the game: a test of its own for every one of them, so that several processes
// share them out. `GetParam()` is the map's scene.
class EachMap : public testing::TestWithParam<std::string> {};

inline std::string NameOfMap(const testing::TestParamInfo<std::string>& map) { return map.param; }

}  // namespace game
