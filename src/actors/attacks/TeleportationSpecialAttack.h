#pragma once

#include "actors/attacks/SpawningEffectAttack.h"

namespace game {

// The actor vanishes and comes back beside its target a second later. Not for targets nearer than 3 m.
class TeleportationSpecialAttack : public SpecialAttacks::SpawningEffectAttack {
public:
    Ref<GameObject> _disappearFx, _appearFx;
    Ref<AudioSource> _appearSound, _roarSound;

    void Tick(Transform* target) override;
    void StartAttack(Transform* target) override;
    void SpawnEffect() override;  // it vanishes

    void Update() override;

private:
    Routine AppearLater();
    Vector3 GetTargetPosition() const;  // where it will stand

    RoutineHandle _appearDelayed;
    bool _navMeshAgentWasEnabled = false, _away = false;
};

}  // namespace game
