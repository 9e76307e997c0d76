#pragma once

#include "actors/behaviour/CombatActor_StateMachine.h"

namespace game {

class CombatActorBase;

// Stays near the player and fights enemies that come close.
class GangMemberActorBehaviour : public IExtendedState {
public:
    explicit GangMemberActorBehaviour(CombatActorBase& actor);

    void Enter() override;
    void Tick() override;
    void FixedTick() override { _stateMachine.FixedTick(); }
    void LateTick() override { _stateMachine.LateTick(); }
    void OnTriggerStay(Collider& other) override { _stateMachine.OnTriggerStay(other); }
    void OnTriggerExit(Collider& other) override { _stateMachine.OnTriggerExit(other); }
    void Exit() override;

protected:
    virtual void FollowPlayer();

private:
    static constexpr float _offsetFromPlayer = 3, _maxOffsetFromPlayer = 6, _defaultRadius = 30;  // metres
    static constexpr double _checkTime = 1;                                                       // real seconds

    void CheckCurrentState();
    bool HasTargetInRadius() const;
    bool ShouldFollowPlayer() const;
    template <class State> bool IsIn() const { return dynamic_cast<State*>(_stateMachine.ActiveState()); }

    CombatActorBase& _actor;
    CombatActor_StateMachine _stateMachine;
    double _lastCheckTime = 0;
};

}  // namespace game
