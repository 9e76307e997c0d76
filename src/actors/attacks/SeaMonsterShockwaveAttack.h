#pragma once

#include "actors/attacks/SpawningEffectAttack.h"

namespace game {

// A shock wave that starts a moment after the attack began. The actor may walk on.
class SeaMonsterShockwaveAttack : public SpecialAttacks::SpawningEffectAttack {
public:
    Ref<AudioSource> _sfx;

    void StartAttack(Transform* target) override;

private:
    Routine SpawnLater();

    RoutineHandle _spawnAttackEffectCoroutine;
};

}  // namespace game
