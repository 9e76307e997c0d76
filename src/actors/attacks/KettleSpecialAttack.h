#pragma once

#include "actors/attacks/SpawningEffectAttack.h"

namespace game {

// A kettle that boils, whistles and spits.
class KettleSpecialAttack : public SpecialAttacks::SpawningEffectAttack {
public:
    Ref<GameObject> _boilingEffects;
    Ref<AudioSource> _sfx, _sfx2, _loopSound;  // sounds of boiling, of the whistle, and of simmering between attacks

    void StartAttack(Transform* target) override;
    void SpawnEffect() override;
    void FinishAttack() override;

private:
    Routine Whistle();

    RoutineHandle _playWhistleSFX;
};

}  // namespace game
