#pragma once

#include <functional>
#include <memory>

#include "actors/behaviour/Locomotion.h"
#include "core/StateMachine.h"
#include "engine/base/Ref.h"
#include "modes/party/steal/Participants.h"

// The states of a bot, such as walking to a point. BotBehaviour enters them and passes callbacks for what comes next.
namespace game::Logic::StealMode {

class PlayerBot;

class BotState : public IState {
protected:
    explicit BotState(PlayerBot& bot) : Bot(bot) {}
    void Halt();

    PlayerBot& Bot;
};

class BotWalkingState : public BotState, public Locomotion {
protected:
    explicit BotWalkingState(PlayerBot& bot);
    void StepOut(Vector3 target);
};

// Stands still.
class BotIdleState : public BotWalkingState {
public:
    explicit BotIdleState(PlayerBot& bot);
    void Enter() override;
    void Tick() override { UpdateAnimatorLocomotion(); }
};

// Walks to a point. Never gives up by itself.
class BotReachTargetState : public BotWalkingState, public IPayloadedState<struct ReachTargetPayload> {
public:
    using Payload = ReachTargetPayload;

    explicit BotReachTargetState(PlayerBot& bot);
    void Enter() override {}
    void Enter(const Payload& payload) override;
    void Tick() override;
    void Exit() override { _payload.reset(); }

private:
    static constexpr float _stoppingDistance = 0.1f;

    std::shared_ptr<const Payload> _payload;
};

struct ReachTargetPayload {
    Vector3 TargetPosition;
    std::function<void()> OnReached, OnFailed;  // OnFailed is called on arrival if there is no OnReached
};

// Follows a target that may move, until it is within reach.
class ActorFollowTargetState : public BotWalkingState, public IPayloadedState<struct FollowTargetPayload> {
public:
    using Payload = FollowTargetPayload;

    explicit ActorFollowTargetState(PlayerBot& bot) : BotWalkingState(bot) {}
    void Enter() override {}
    void Enter(const Payload& payload) override;
    void Tick() override;
    void Exit() override { _payload.reset(); }

private:
    static constexpr double _checkTargetPositionTimer = 1;  // real seconds

    bool IsFailed() const;  // the target is gone or can't be reached, or is a figure that has been bought
    Vector3 GetTargetPosition() const;
    void UpdateTargetDestination();
    bool ReachedTarget() const;

    std::shared_ptr<const Payload> _payload;
    double _checkTargetPositionStart = 0;
};

struct FollowTargetPayload {
    Ref<IBotTarget> BotTarget;
    std::function<void()> OnReached, OnFailed;
};

// Turns towards the target and swings the bat once.
class BotFightState : public BotState, public IPayloadedState<struct FightPayload> {
public:
    using Payload = FightPayload;

    explicit BotFightState(PlayerBot& bot) : BotState(bot) {}
    void Enter() override {}
    void Enter(const Payload& payload) override;
    void Tick() override;
    void Exit() override;
    void Cleanup() override;

    void Attack();
    void TryHit();
    float GetAngleToTarget() const;  // degrees, seen from above
    void SmoothRotateToTarget();

private:
    static constexpr float _maxAngleToTarget = 10, _rotationSpeed = 40;  // degrees, and degrees a second
    static constexpr double _attackTime = 1.8;                           // real seconds

    Vector3 WayToTarget() const;

    std::shared_ptr<const Payload> _payload;
    bool _isAttacking = false, _hit = false;
    double _attackStartTime = 0;
};

struct FightPayload {
    Ref<IBotTarget> BotTarget;
    std::function<void()> OnFinished;
};

// Lies on the ground, and gets up after a while.
class BotStunnedState : public BotState {
public:
    explicit BotStunnedState(PlayerBot& bot) : BotState(bot) {}
    void Enter() override;
    void Tick() override;

private:
    static constexpr double _stunTime = 3.5, _waitTime = 1;  // real seconds

    double _startTime = 0;
    bool _isStunned = false;
};

// Stands after getting up, until BotBehaviour chooses the next activity.
class BotWaitingState : public BotState {
public:
    explicit BotWaitingState(PlayerBot& bot) : BotState(bot) {}
};

class PlayerBotStateMachine : public StateMachine<IState, StateLookup::Exact> {
public:
    explicit PlayerBotStateMachine(PlayerBot& bot);

    void Tick() {
        if (active) active->Tick();
    }
    void FixedTick() {
        if (active) active->FixedTick();
    }
    void LateTick() {
        if (active) active->LateTick();
    }
    void Cleanup() {
        if (active) active->Cleanup();
    }
};

}  // namespace game::Logic::StealMode
