#pragma once

#include "actors/CombatActorBase.h"
#include "actors/kinds/FlyingStates.h"

namespace game {

class AngleAndRadiusHandler;
class SimpleWeapon;

// An actor that rises, hovers above its target and fires. Dead, it falls.
class FlyingEnemy : public CombatActorBase {
public:
    // --- Designer's values ---
    float moveSpeed = 8;      // metres a second
    float rotationSpeed = 5;  // the share of the way that it turns in a second
    Ref<SimpleWeapon> weapon;
    uint32_t attackLayers = 0;
    Ref<GameObject> ExplosiveFx;  // begins anew at its death
    Ref<AudioSource> flySound;
    bool flyUpOnStart = true;  // not when it comes from a save

    FlyingStates currrentState = FlyingStates::MoveToPoint;
    Vector3 targetPoint;  // where it flies to
    Vector3 taretDir;     // that, from its target

    void StartAttackCoroutine();
    void FixPoint();  // chooses another place above the target
    void RotateTo(Vector3 point);
    void Hover();  // stays where it is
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
    Routine LookForTarget();  // on its way, to fire early
    Routine Attack();
    bool SeesTarget() const;  // within its angle and radius
    bool IsTargetDown() const;
    void OnResetTarget();

    Ref<AngleAndRadiusHandler> angleAndRadiusHandler;
    float ceiling = 0;            // the height to which it rises
    bool checkingTarget = false;  // stays set after a search that found nobody
    RoutineHandle _attackCoroutine, flyUpRoutine, checkTargetRoutine;
    RoutineHandle risesAgain;  // after a fall, before all else
};

}  // namespace game
