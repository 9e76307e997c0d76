#pragma once

#include <string>

namespace game {

// Makes names for invented players: a first name from the resource "UserNames", often followed by a number.
class NicknameGenerator {
public:
    static std::string GetRandomNickname();
};

}  // namespace game
