#pragma once

#include "actors/attacks/SpawningEffectAttack.h"

namespace game {

// A spawning attack as it stands.
class TitanWhiteSpecialAttack : public SpecialAttacks::SpawningEffectAttack {};

}  // namespace game
