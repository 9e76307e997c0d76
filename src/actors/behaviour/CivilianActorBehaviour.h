#pragma once

#include <functional>

#include "actors/behaviour/CombatActor_StateMachine.h"
#include "engine/base/Routine.h"
#include "engine/math/Vector.h"

namespace game {

class CombatActorBase;

// Walks about the map, with a rest at each place.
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
    // Looks for a place that can be reached, for as long as it takes. The pauses, in seconds, follow on a place that
    // cannot be reached and on finding none.
    Routine Search(std::function<Vector3()> center, float radius, float retryPause, float nothingPause);
    void GetRandomPoint();
    void ReachTarget(std::function<void()> onReached, std::function<void()> onFailed);
    void StopRoutines();

    CombatActorBase& _actor;
    CombatActor_StateMachine _stateMachine;

private:
    Routine StayIdle(float seconds);
    void Rest(float seconds);

    bool _gotPoint = false;  // and not yet on the way
    Vector3 _targetPoint;
    RoutineHandle _idleCoroutine, _getPointCoroutine;
};

}  // namespace game
