#pragma once

#include "actors/CombatActorBase.h"
#include "actors/kinds/FlyingStates.h"

namespace game {

class AngleAndRadiusHandler;
class SimpleWeapon;

// An actor that rises into the air, hovers above its target and fires. It falls when it dies.
class FlyingEnemy : public CombatActorBase {
public:
    // --- Designer's values ---
    float moveSpeed = 8;      // metres a second
    float rotationSpeed = 5;  // share of the remaining turn that it makes in a second
    Ref<SimpleWeapon> weapon;
    uint32_t attackLayers = 0;
    Ref<GameObject> ExplosiveFx;  // starts when the actor dies
    Ref<AudioSource> flySound;
    bool flyUpOnStart = true;  // false for one that was loaded from a save

    FlyingStates currrentState = FlyingStates::MoveToPoint;
    Vector3 targetPoint;  // the point to which the actor flies
    Vector3 taretDir;     // offset of this point from the target

    void StartAttackCoroutine();
    void FixPoint();  // chooses another place above the target
    void RotateTo(Vector3 point);
    void Hover();  // stays in place
    Body* FlyingBody() const;

    bool Flies() const override { return true; }
    bool CanHuntFlyers() const override { return true; }
    void InitializeStateMachine() override;
    void OnLyingDownChanged(bool lying) override;
    void Freeze(FreezeType type) override;
    void UnFreeze() override;
    void Deactivate() override;
    void MoveToTarget() override;
    void Die(bool erase, bool debug, bool resetAllTriggers) override;
    Routine Resurrect(bool debug, bool instantStand) override;

    void Wake() override;
    Routine StartUp() override;

private:
    bool IsSeized() const;
    float BelowRoof(float height) const;
    Routine FlyUp();
    void RiseAgain();
    float Reach() const;
    Routine LookForTarget();  // looks for the target on the way, to fire early
    Routine Attack();
    bool SeesTarget() const;  // the target is within the actor's angle and radius of attack
    bool IsTargetDown() const;
    void OnResetTarget();

    Ref<AngleAndRadiusHandler> angleAndRadiusHandler;
    float ceiling = 0;            // world height to which the actor rises
    bool checkingTarget = false;  // stays true after a search that was given up
    RoutineHandle _attackCoroutine, flyUpRoutine, checkTargetRoutine;
    RoutineHandle risesAgain;  // the rise after a fall or a thaw, before it does anything else
};

}  // namespace game
