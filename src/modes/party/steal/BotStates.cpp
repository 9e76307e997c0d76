#include "modes/party/steal/BotStates.h"

#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/party/steal/Brainrot.h"
#include "modes/party/steal/PlayerBot.h"

namespace game::Logic::StealMode {

PlayerBotStateMachine::PlayerBotStateMachine(PlayerBot& bot) {
    Add(std::make_unique<BotIdleState>(bot));
    Add(std::make_unique<BotReachTargetState>(bot));
    Add(std::make_unique<ActorFollowTargetState>(bot));
    Add(std::make_unique<BotFightState>(bot));
    Add(std::make_unique<BotStunnedState>(bot));
    Add(std::make_unique<BotWaitingState>(bot));
}

void BotState::Halt() {
    Bot.ActorNavMeshAgent->SetStopped(true);
    Bot.ActorAnimator->SetFloat("LocoSpeed", 0);
}

BotWalkingState::BotWalkingState(PlayerBot& bot) : BotState(bot) {
    Initialize(*bot.ActorNavMeshAgent, bot.ActorAnimator.Get(), bot);
}

void BotWalkingState::StepOut(Vector3 target) {
    _actorNavMeshAgent->SetStopped(false);
    _actorNavMeshAgent->SetDestination(target);
    if (_actorAnimator) {
        _actorAnimator->SetTrigger(LocomotionHash.hash);
        _actorAnimator->SetFloat(LocoSpeedHash, GetBotSpeed());
    }
    _lastSpeed = GetBotSpeed();
}

// --- Standing still ---

BotIdleState::BotIdleState(PlayerBot& bot) : BotWalkingState(bot) { SetMaxSpeed(bot.Speed()); }

void BotIdleState::Enter() {
    Halt();
    _actorNavMeshAgent->ResetPath();
    _actorNavMeshAgent->SetVelocity({});
    _lastSpeed = 0;
}

// --- Walking to a point ---

BotReachTargetState::BotReachTargetState(PlayerBot& bot) : BotWalkingState(bot) { SetMaxSpeed(bot.Speed()); }

void BotReachTargetState::Enter(const Payload& payload) {
    _payload = std::make_shared<Payload>(payload);
    StepOut(payload.TargetPosition);
}

void BotReachTargetState::Tick() {
    const NavAgent* agent = _actorNavMeshAgent->Agent();
    if (!_payload || !agent) return;
    if (!agent->IsPathPending() && agent->RemainingDistance() <= _stoppingDistance + 0.05f) {
        const auto payload = _payload;  // a copy, since the callback leaves this state and clears `_payload`
        if (payload->OnReached)
            payload->OnReached();
        else if (payload->OnFailed)
            payload->OnFailed();
        return;
    }
    RotateToVelocity();
    UpdateAnimatorLocomotion();
}

// --- Following a target ---

Vector3 ActorFollowTargetState::GetTargetPosition() const {
    IBotTarget& target = *_payload->BotTarget;
    const Vector3 place = target.TargetTransform().Position();
    return place - (place - Bot.transform.Position()).Normalized() * Bot.GetMaxDistanceToTarget(target);
}

void ActorFollowTargetState::UpdateTargetDestination() { _actorNavMeshAgent->SetDestination(GetTargetPosition()); }

bool ActorFollowTargetState::IsFailed() const {
    if (!_payload->BotTarget) return true;
    const auto* figure = dynamic_cast<const Brainrot*>(_payload->BotTarget.Get());
    return (figure && figure->Owned) || !CanReachTarget(GetTargetPosition(), Bot.transform.Position());
}

bool ActorFollowTargetState::ReachedTarget() const {
    IBotTarget& target = *_payload->BotTarget;
    return Vector3::Distance(target.TargetTransform().Position(), Bot.transform.Position()) <=
           Bot.GetMaxDistanceToTarget(target) + 0.1f;
}

void ActorFollowTargetState::Enter(const Payload& payload) {
    const auto kept = _payload = std::make_shared<Payload>(payload);
    if (IsFailed()) {
        if (kept->OnFailed) kept->OnFailed();
        return;
    }
    StepOut(GetTargetPosition());
    _checkTargetPositionStart = Time().RealNow();
}

void ActorFollowTargetState::Tick() {
    const auto payload = _payload;  // a copy, since the callbacks leave this state and clear `_payload`
    if (!payload) return;
    if (Time().RealNow() - _checkTargetPositionStart >= _checkTargetPositionTimer) {
        _checkTargetPositionStart = Time().RealNow();
        if (IsFailed()) {
            if (payload->OnFailed) payload->OnFailed();
            return;
        }
        UpdateTargetDestination();
    }
    const float speed = RotateToVelocity();
    UpdateAnimatorLocomotion();
    if (!payload->BotTarget) {
        if (payload->OnFailed) payload->OnFailed();
        return;
    }
    const Vector3 way = payload->BotTarget->TargetTransform().Position() - Bot.transform.Position();
    if (speed <= 0.05f && way.WithY(0) != Vector3::Zero) Bot.SetRotation(Quaternion::LookRotation(way.WithY(0)));
    if (ReachedTarget() && payload->OnReached) payload->OnReached();
}

// --- Fighting ---

Vector3 BotFightState::WayToTarget() const {
    if (!_payload || !_payload->BotTarget) return {};
    return (_payload->BotTarget->TargetTransform().Position() - Bot.transform.Position()).WithY(0);
}

float BotFightState::GetAngleToTarget() const {
    return Vector3::Angle(Bot.transform.Forward().WithY(0), WayToTarget());
}

void BotFightState::Enter(const Payload& payload) {
    Bot.BotAnimationEvents->OnHitEvent.Add(Bot, [this] { TryHit(); });
    const auto kept = _payload = std::make_shared<Payload>(payload);
    _isAttacking = false;
    if (kept->BotTarget && kept->BotTarget->IsStunned()) {
        if (kept->OnFinished) kept->OnFinished();
        return;
    }
    Halt();
    if (GetAngleToTarget() < _maxAngleToTarget) Attack();
}

void BotFightState::Attack() {
    _hit = false;
    Bot.ShowWeapon();
    _attackStartTime = Time().RealNow();
    _isAttacking = true;
    Bot.ActorAnimator->SetTrigger("Attack");
}

void BotFightState::Tick() {
    if (!_isAttacking) {
        if (GetAngleToTarget() >= _maxAngleToTarget)
            SmoothRotateToTarget();
        else
            Attack();
    } else if (Time().RealNow() - _attackStartTime < _attackTime) {
        SmoothRotateToTarget();
    } else {
        _isAttacking = false;
        Bot.HideWeapon();
        if (const auto payload = _payload; payload && payload->OnFinished) payload->OnFinished();
    }
}

void BotFightState::SmoothRotateToTarget() {
    const Vector3 way = WayToTarget();
    if (way == Vector3::Zero) return;
    Bot.SetRotation(Quaternion::RotateTowards(Bot.transform.Rotation(), Quaternion::LookRotation(way),
                                              _rotationSpeed * Time().Delta()));
}

void BotFightState::TryHit() {
    if (std::exchange(_hit, true) || !_payload) return;
    for (const Collider* collider : Physics().OverlapSphere(
             Bot.AttackPoint->Position(), 1.2f, Layer::Mask(Layer::Enemy, Layer::Character), Triggers::Ignore)) {
        auto* target = collider->GetComponentInParent<IBotTarget>();
        if (!target || target == &Bot || _payload->BotTarget != target) continue;
        target->OnHit((target->TargetTransform().Position() - Bot.transform.Position()).Normalized());
        return;
    }
}

void BotFightState::Exit() {
    Bot.HideWeapon();
    _isAttacking = false;
    _payload.reset();
    Cleanup();
}

void BotFightState::Cleanup() { Bot.BotAnimationEvents->OnHitEvent.RemoveAll(Bot); }

// --- Lying on the ground ---

void BotStunnedState::Enter() {
    _isStunned = true;
    _startTime = Time().RealNow();
    Halt();
    Bot.ActorAnimator->ResetAllTriggers();
}

void BotStunnedState::Tick() {
    const double passed = Time().RealNow() - _startTime;
    BotQelRagdoll* body = Bot.BotQelRagdoll.Get();
    if (_isStunned) {
        if (passed < _stunTime) return;
        _isStunned = false;
        _startTime = Time().RealNow();
        body ? body->GetUp() : Bot.EnterWaiting();
    } else if (body && body->State() == RagdollState::Animated && passed >= _waitTime) {
        Bot.EnterWaiting();
    }
}

}  // namespace game::Logic::StealMode
