#pragma once

#include "actors/attacks/SpawningEffectAttack.h"

namespace game {

// Makes the actor vanish and reappear beside its target a second later. Does nothing if the target is nearer than 3 m.
class TeleportationSpecialAttack : public SpecialAttacks::SpawningEffectAttack {
public:
    Ref<GameObject> _disappearFx, _appearFx;
    Ref<AudioSource> _appearSound, _roarSound;

    void Tick(Transform* target) override;
    void StartAttack(Transform* target) override;
    void SpawnEffect() override;  // makes the actor vanish

    void Update() override;

private:
    Routine AppearLater();
    Vector3 GetTargetPosition() const;  // where the actor will reappear

    RoutineHandle _appearDelayed;
    bool _navMeshAgentWasEnabled = false, _away = false;
};

}  // namespace game
