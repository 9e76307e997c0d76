#pragma once

#include "actors/ActorBeams.h"
#include "actors/CombatActorBase.h"

namespace engine {
class SkinnedMeshRenderer;
}

namespace game {

// An actor that burns its target with beams from a distance: some seconds of fire, some of rest.
class Stalker : public CombatActorBase {
public:
    // --- Designer's values ---
    ActorBeams beams;
    float attackTime = 3, pauseTime = 2;      // seconds
    float _attackDistance = 30;               // metres
    Ref<SkinnedMeshRenderer> meshBlendShape;  // its first shape shows that it fires

    // One step of its fight. Damage goes by time: as much in a second as sixty blows.
    virtual void LaserAttack(Transform* target, bool dealDamage) = 0;
    virtual void DeactivateLaser() = 0;
    virtual void SetAimWeight(float weight) = 0;  // how far its body turns to the target, 0 to 1

    // As an angel it comes near.
    void SetAngelAttackDistance() override = 0;
    void SetAngelMinDistanceToTarget() override = 0;
    void ResetAttackDistance() override = 0;
    bool CanHuntFlyers() const override { return true; }
    bool CanReachCurrentTarget() override = 0;
    void InitializeStateMachine() override = 0;
    void Deactivate() override = 0;
    void Wake() override = 0;
    void Stream(NetworkStream& stream) override = 0;  // then where it aims and which beams are seen

    Vector3 syncedTargetPosition;  // in a room, as the device says that runs it

protected:
    float DefaultAttackDistance = 30;

private:
    bool pause = false;  // rests
    float t = 0;         // seconds of this fire or rest
};

}  // namespace game
