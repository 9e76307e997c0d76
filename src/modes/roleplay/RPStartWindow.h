#pragma once

#include "core/Singleton.h"
#include "modes/roleplay/RolesConfig.h"

namespace game {

// Where a player of the role-play city chooses who he is.
class RPStartWindow : public NewestSingleton<RPStartWindow> {
public:
    int currentRole = RolesConfig::None;  // that he has chosen
    bool isRoleChanging = false;          // he plays already and thinks about another role
    void CancelRoleChanging() { isRoleChanging = false; }
};

}  // namespace game
