#pragma once

#include <string>

namespace game {

// Names for made-up players: a first name of the resource "UserNames", often with a number behind it.
class NicknameGenerator {
public:
    static std::string GetRandomNickname();
};

}  // namespace game
