#pragma once

#include <functional>

#include "actors/behaviour/Locomotion.h"
#include "core/IActorTarget.h"
#include "core/StateMachine.h"
#include "engine/base/Ref.h"

namespace game {

class CombatActorBase;

// Base of the ways of moving. They run in a state machine of their own, inside the behaviours that walk about.
class ActorLocomotionState : public IExtendedState, public Locomotion {
protected:
    explicit ActorLocomotionState(CombatActorBase& actor);
    void KeepStepping();  // goes on after pain has interrupted the steps, or a rope has held the actor

    CombatActorBase& Bot;
};

// The actor stands still.
class ActorIdleState : public ActorLocomotionState {
public:
    explicit ActorIdleState(CombatActorBase& actor) : ActorLocomotionState(actor) {}
    void Enter() override;
    void Tick() override { UpdateAnimatorLocomotion(); }
};

// The actor walks to a point. It never gives up by itself.
class ActorReachTargetState : public ActorLocomotionState,
                              public IPayloadedExtendedState<struct ActorReachTargetPayload> {
public:
    using Payload = ActorReachTargetPayload;

    explicit ActorReachTargetState(CombatActorBase& actor);
    void Enter() override {}
    void Enter(const Payload& payload) override;
    void Tick() override;
    void Exit() override;

private:
    std::shared_ptr<const Payload> _payload;
    float _stoppingDistance;
};

struct ActorReachTargetPayload {
    Vector3 TargetPosition;
    std::function<void()> OnReached;
    std::function<void()> OnFailed;  // also called on arrival if there is no OnReached
};

// The actor follows a target, which may move, and stops at arm's length.
class ActorFollowTargetState : public ActorLocomotionState,
                               public IPayloadedExtendedState<struct ActorFollowTargetPayload> {
public:
    using Payload = ActorFollowTargetPayload;

    explicit ActorFollowTargetState(CombatActorBase& actor) : ActorLocomotionState(actor) {}
    void Enter() override {}
    void Enter(const Payload& payload) override;
    void Tick() override;
    void Exit() override;

    // Returns where to go to a target. For a player in a vehicle this is the vehicle.
    static Transform& PlaceOf(IActorTarget& target);

private:
    static constexpr double _checkTargetPositionTimer = 1;  // real seconds

    Vector3 StandPoint() const;
    bool HasFailed() const;
    void Fail() const;

    std::shared_ptr<const Payload> _payload;
    double _checkTargetPositionStart = 0;
};

struct ActorFollowTargetPayload {
    Ref<IActorTarget> BotTarget;
    std::function<void()> OnReached, OnFailed;
    float AdditionalOffset = 0;  // metres added to arm's length
};

}  // namespace game
