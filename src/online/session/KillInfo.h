#pragma once

#include <string>

namespace game::TarnwickOnline {

// Who killed whom.
struct KillInfo {
    std::string Killer, Killed;
    std::string KillMethod;  // the weapon's name or the cause's
    bool byHeadShot = false;
    int KilledNumber = 0;  // in the room
};

}  // namespace game::TarnwickOnline
