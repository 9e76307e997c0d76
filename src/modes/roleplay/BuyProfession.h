#pragma once

#include "economy/CoinsManager.h"
#include "player/RolesConfig.h"

namespace game {

// For coins, once; a profession that he knows costs nothing.
Payment BuyProfession(const RolesConfig::Role& role);

}  // namespace game
