#pragma once

#include "actors/powers/SuperPowerBase.h"

namespace game {

class SimpleWeapon;

// Turns its barrels forward and fires the actor's guns, one after another.
class MachinegunSuperPower : public SuperPowerBase {
public:
    struct RotatablePart {
        Ref<Transform> rotatablePivot;
        float activeAngle = 0, defaultAngle = 0;  // degrees about its own x axis, firing and at rest
    };

    // --- Designer's values ---
    std::vector<RotatablePart> rotatableParts;
    std::vector<Ref<SimpleWeapon>> weapons;  // each knows its place in this list
    Ref<AudioSource> fireSound;
    float minDistForAttack = 0;  // metres; it does not fire at what is nearer
    bool idleOnAttack = false;   // the actor stands still meanwhile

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
    int fires = 0;  // ever
};

}  // namespace game
