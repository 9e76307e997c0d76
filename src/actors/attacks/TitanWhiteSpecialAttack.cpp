#include "actors/attacks/TitanWhiteSpecialAttack.h"

#include "actors/Moves.h"

namespace game {

static const MoveMaker plainSpawning("TitanWhiteSpecialAttack", [](const MoveSite& site) {
    site.SetUpSpawning(site.AddAttack<TitanWhiteSpecialAttack>());
});

}  // namespace game
