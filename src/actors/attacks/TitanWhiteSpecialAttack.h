#pragma once

#include "actors/attacks/SpawningEffectAttack.h"

namespace game {

// The plain SpawningEffectAttack, under the name that some actors use.
class TitanWhiteSpecialAttack : public SpecialAttacks::SpawningEffectAttack {};

}  // namespace game
