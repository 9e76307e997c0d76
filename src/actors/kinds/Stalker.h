#pragma once

#include "actors/ActorBeams.h"
#include "actors/CombatActorBase.h"

namespace game {

// An actor that burns its target with beams from a distance. Some seconds of fire alternate with some of rest.
class Stalker : public CombatActorBase {
public:
    // --- Designer's values ---
    ActorBeams beams;
    float attackTime = 3, pauseTime = 2;  // seconds
    float _attackDistance = 30;           // metres

    // Called every frame of the fight. Each beam that reaches the target does the damage of sixty blows a second.
    virtual void LaserAttack(Transform* target, bool dealDamage);
    void DeactivateLaser();
    void SetAimWeight(float weight);  // how far the body turns to the target, 0 to 1

    // While the stalker behaves as an angel, it approaches its target.
    void SetAngelAttackDistance() override { _attackDistance = currentSize + 3; }
    void SetAngelMinDistanceToTarget() override;
    void ResetAttackDistance() override { _attackDistance = DefaultAttackDistance; }
    bool CanHuntFlyers() const override { return true; }
    bool CanReachCurrentTarget() override;
    std::unique_ptr<IExtendedState> MakeHunting() override;
    void Deactivate() override;
    void Wake() override;
    void Stream(NetworkStream& stream) override;  // also streams where the stalker aims and which beams are on

    Vector3 syncedTargetPosition;  // the point at which the beams aim, as received from the controller

protected:
    // Strikes once with the damage of so many blows. One blow does a hundredth of `damage`.
    void Strike(float blows);
    float BlowDamage() const override { return damage / 100 * blowsOfBurst; }
    const char* FightAnimation() const override { return "Glare"; }

    float DefaultAttackDistance = 30;
    int burning = 0;  // beams that reach the target in this frame

private:
    bool pause = false;      // the beams are off for a rest
    float t = 0;             // seconds since the fire or the rest began
    float blowsOfBurst = 1;  // number of blows whose damage the next strike does
    float blowsDue = 0, sinceBurst = 0;
};

}  // namespace game
