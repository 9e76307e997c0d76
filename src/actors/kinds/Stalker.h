#pragma once

#include "actors/ActorBeams.h"
#include "actors/CombatActorBase.h"

namespace game {

// An actor that burns its target with beams from a distance: some seconds of fire, some of rest.
class Stalker : public CombatActorBase {
public:
    // --- Designer's values ---
    ActorBeams beams;
    float attackTime = 3, pauseTime = 2;  // seconds
    float _attackDistance = 30;           // metres

    // One step of its fight. Damage goes by time: as much in a second as sixty blows.
    virtual void LaserAttack(Transform* target, bool dealDamage);
    void DeactivateLaser();
    void SetAimWeight(float weight);  // how far its body turns to the target, 0 to 1

    // As an angel it comes near.
    void SetAngelAttackDistance() override { _attackDistance = currentSize + 3; }
    void SetAngelMinDistanceToTarget() override;
    void ResetAttackDistance() override { _attackDistance = DefaultAttackDistance; }
    bool CanHuntFlyers() const override { return true; }
    bool CanReachCurrentTarget() override;
    std::unique_ptr<IExtendedState> MakeHunting() override;
    void Deactivate() override;
    void Wake() override;
    void Stream(NetworkStream& stream) override;  // also streams where it aims and which beams are on

    Vector3 syncedTargetPosition;  // in a room, as the device says that runs it

protected:
    // Strikes as often as this with one burst; a blow is a hundredth of its damage.
    void Strike(float blows);
    float BlowDamage() const override { return damage / 100 * blowsOfBurst; }
    const char* FightAnimation() const override { return "Glare"; }

    float DefaultAttackDistance = 30;
    int burning = 0;  // beams that reach the target now

private:
    bool pause = false;      // rests
    float t = 0;             // seconds of this fire or rest
    float blowsOfBurst = 1;  // how many blows the next burst stands for
    float blowsDue = 0, sinceBurst = 0;
};

}  // namespace game
