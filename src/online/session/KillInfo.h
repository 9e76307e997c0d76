#pragma once

#include <string>

namespace game::TarnwickOnline {

// A kill in a match: who was killed by whom, and how.
struct KillInfo {
    std::string Killer, Killed;
    std::string KillMethod;  // name of the weapon or of the cause
    bool byHeadShot = false;
    int KilledNumber = 0;  // number of the killed player in the room
};

}  // namespace game::TarnwickOnline
