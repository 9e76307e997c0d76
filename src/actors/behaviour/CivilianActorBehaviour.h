#pragma once

#include <functional>

#include "actors/behaviour/CombatActor_StateMachine.h"
#include "engine/base/Routine.h"
#include "engine/math/Vector.h"

namespace game {

class CombatActorBase;

// Makes the actor walk about the map, with a rest at each place.
class CivilianActorBehaviour : public IExtendedState {
public:
    explicit CivilianActorBehaviour(CombatActorBase& actor);

    void Enter() override;
    void Tick() override;
    void FixedTick() override { _stateMachine.FixedTick(); }
    void LateTick() override { _stateMachine.LateTick(); }
    void OnTriggerStay(Collider& other) override { _stateMachine.OnTriggerStay(other); }
    void OnTriggerExit(Collider& other) override { _stateMachine.OnTriggerExit(other); }
    void Exit() override;
    void Cleanup() override;

protected:
    virtual void GoToTargetPoint();
    virtual Routine GetNewRandomPoint();
    // Looks for a place until it finds one that can be reached. `retryPause`: seconds to wait if a place cannot be
    // reached; `nothingPause`: if no place was found.
    Routine Search(std::function<Vector3()> center, float radius, float retryPause, float nothingPause);
    void GetRandomPoint();
    void ReachTarget(std::function<void()> onReached, std::function<void()> onFailed);
    void StopRoutines();

    CombatActorBase& _actor;
    CombatActor_StateMachine _stateMachine;

private:
    Routine StayIdle(float seconds);
    void Rest(float seconds);

    bool _gotPoint = false;  // a place was found, and the actor is not yet on its way
    Vector3 _targetPoint;
    RoutineHandle _idleCoroutine, _getPointCoroutine;
};

}  // namespace game
