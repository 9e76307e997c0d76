#pragma once

#include "economy/CoinsManager.h"
#include "player/RolesConfig.h"

namespace game {

// Buys a profession for coins. Costs nothing if the player has it already.
Payment BuyProfession(const RolesConfig::Role& role);

}  // namespace game
