#pragma once

#include <functional>

#include "actors/behaviour/Locomotion.h"
#include "core/IActorTarget.h"
#include "core/StateMachine.h"
#include "engine/base/Ref.h"

namespace game {

class CombatActorBase;

// What the ways of moving have in common. They run in a machine of their own inside the behaviours that walk about.
class ActorLocomotionState : public IExtendedState, public Locomotion {
protected:
    explicit ActorLocomotionState(CombatActorBase& actor);
    void KeepStepping();  // pain may have stopped the legs, but not the way

    CombatActorBase& Bot;
};

// Stands still.
class ActorIdleState : public ActorLocomotionState {
public:
    explicit ActorIdleState(CombatActorBase& actor) : ActorLocomotionState(actor) {}
    void Enter() override;
    void Tick() override { UpdateAnimatorLocomotion(); }
};

// Walks to a point. It never gives up by itself.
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
    std::function<void()> OnFailed;  // also called at the target when there is no OnReached
};

// Follows a target that may move, up to arm's length.
class ActorFollowTargetState : public ActorLocomotionState,
                               public IPayloadedExtendedState<struct ActorFollowTargetPayload> {
public:
    using Payload = ActorFollowTargetPayload;

    explicit ActorFollowTargetState(CombatActorBase& actor) : ActorLocomotionState(actor) {}
    void Enter() override {}
    void Enter(const Payload& payload) override;
    void Tick() override;
    void Exit() override;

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
    float AdditionalOffset = 0;  // metres further away than arm's length
};

}  // namespace game
