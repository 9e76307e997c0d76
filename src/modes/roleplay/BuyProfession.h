#pragma once

#include "economy/CoinsManager.h"
#include "modes/roleplay/RolesConfig.h"

namespace game {

// For coins, once; a profession that he knows costs nothing.
Payment BuyProfession(const RolesConfig::Role& role);

}  // namespace game
