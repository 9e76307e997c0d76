#pragma once

#include <string>

namespace game::TarnwickOnline {

// Who killed whom.
struct KillInfo {
    std::string Killer, Killed;
    std::string KillMethod;  // the weapon's name or the cause's
    bool byHeadShot = false;
};

}  // namespace game::TarnwickOnline
