#pragma once

#include "actors/powers/SuperPowerBase.h"

namespace game {

class SimpleWeapon;

// Turns the barrels forward and fires the actor's guns, one after another.
class MachinegunSuperPower : public SuperPowerBase {
public:
    struct RotatablePart {
        Ref<Transform> rotatablePivot;
        float activeAngle = 0, defaultAngle = 0;  // degrees about the pivot's x axis, while firing and at rest
    };

    // --- Designer's values ---
    std::vector<RotatablePart> rotatableParts;
    std::vector<Ref<SimpleWeapon>> weapons;  // the `_id` of each is its index in this list
    Ref<AudioSource> fireSound;
    float minDistForAttack = 0;  // metres; the gun does not fire at nearer targets
    bool idleOnAttack = false;   // the actor stands idle while it fires

    bool StrikesWithPose() const override { return false; }
    void SwitchActive(bool activate, Transform* target) override;

    static MethodTable Methods();

protected:
    void Attack() override;
    void OnAttack() override;

private:
    void RotateParts(bool activate, int id);
    Vector3 AimPoint() const;

    Ref<CombatActorBase> targetActor;
    int fires = 0;  // shots so far, which decide whose turn it is
};

}  // namespace game
