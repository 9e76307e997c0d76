#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"

namespace game {

struct NicknameList {
    std::vector<std::string> nicknames;

    RECORD_FIELDS(nicknames)
};

// Names for actors, from the resource "Nicknames".
class RandomNicknamePicker {
public:
    static std::string GetRandomNickname();
};

}  // namespace game
