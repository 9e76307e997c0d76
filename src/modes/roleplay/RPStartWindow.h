#pragma once

#include "core/Singleton.h"

namespace game {

// Where a player of the role-play city chooses who he is.
class RPStartWindow : public NewestSingleton<RPStartWindow> {
public:
    bool isRoleChanging = false;  // he plays already and thinks about another role
    void CancelRoleChanging() { isRoleChanging = false; }
};

}  // namespace game
