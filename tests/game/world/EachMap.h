#pragma once

#include <gtest/gtest.h>

#include <string>

namespace game {

// Base of tests of what has to hold on each map of the game. Every map is a test of its own, so that several processes
// share the work. `GetParam()` is the map's scene.
class EachMap : public testing::TestWithParam<std::string> {};

inline std::string NameOfMap(const testing::TestParamInfo<std::string>& map) { return map.param; }

}  // namespace game
