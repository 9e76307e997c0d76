#include "actors/kinds/FlyingEnemy.h"

#include <algorithm>
#include <cmath>

#include "actors/ActorAnimator.h"
#include "actors/SimpleWeapon.h"
#include "actors/behaviour/CombatActor_StateMachine.h"
#include "actors/behaviour/FlyingEnemyDefaultBehaviour.h"
#include "actors/behaviour/RestingBehaviours.h"
#include "actors/powers/AngleAndRadiusHandler.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/CustomGameplayTools.h"
#include "core/Ground.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/CharacterHealth.h"
#include "player/PlayerBody.h"

namespace game {

void FlyingEnemy::Wake() {
    CombatActorBase::Wake();
    angleAndRadiusHandler = GetComponent<AngleAndRadiusHandler>();
}

Routine FlyingEnemy::StartUp() {
    StartRoutine(CombatActorBase::StartUp());
    const float here = transform.Position().y;
    ceiling = flyUpOnStart || dead ? here + 15 : here;
    if (flyUpOnStart) flyUpRoutine = StartRoutine(FlyUp());
    co_return;
}

void FlyingEnemy::InitializeStateMachine() {
    auto machine = std::make_unique<CombatActor_StateMachine>();
    machine->Add(std::make_unique<WaitingActivationActorBehaviour>());
    machine->Add(std::make_unique<UnderEffectActorBehaviour>());
    machine->Add(std::make_unique<FlyingEnemyDefaultBehaviour>(*this));
    mind.Use(std::move(machine));
}

Body* FlyingEnemy::FlyingBody() const {
    return interactableGravyObject ? interactableGravyObject->rb.Get() : GetComponent<Body>();
}

static Quaternion Upright(const Transform& transform) { return Quaternion::Euler(0, transform.EulerAngles().y, 0); }

// --- Rising and falling ---

// Whether ice, the gravity gun or another effect has stopped the flight. The actor rises again afterwards.
bool FlyingEnemy::IsSeized() const {
    return freezed || roped || LevitationActive || ControlledByTornado() ||
           (interactableGravyObject && interactableGravyObject->holded);
}

// Returns this height, or a lower one if there is a roof in between.
float FlyingEnemy::BelowRoof(float height) const {
    const Vector3 here = transform.Position();
    if (height <= here.y) return height;
    const RaycastHit roof = FindGround({here + Vector3::Up * currentHeight, Vector3::Up}, height - here.y);
    return roof ? here.y + std::max(roof.distance - 0.3f, 0.0f) : height;
}

Routine FlyingEnemy::FlyUp() {
    constexpr float duration = 5.0f / 3;  // seconds
    const Ref<Body> body(FlyingBody());
    if (!body || !IsMine()) co_return;
    const Vector3 start = transform.Position(), end = start.WithY(BelowRoof(ceiling));
    body->SetUsesGravity(false);
    for (float elapsed = 0; elapsed < duration;) {
        elapsed += Time().Delta();
        body->SetVelocity({});
        body->SetAngularVelocity({});
        transform.SetPose(Vector3::Lerp(start, end, elapsed / duration), Upright(transform));
        co_await NextFrame();
        if (!body || IsSeized()) co_return;
    }
    body->SetVelocity({});
    if (interactableGravyObject && interactableGravyObject->LyingDown) interactableGravyObject->SetLyingDown(false);
}

void FlyingEnemy::OnLyingDownChanged(bool lying) {
    CombatActorBase::OnLyingDownChanged(lying);
    if (!lying) RiseAgain();
}

void FlyingEnemy::Freeze(FreezeType type) {
    CombatActorBase::Freeze(type);
    if (Body* body = FlyingBody(); body && IsMine()) body->SetKinematic(false);  // a frozen flyer falls
}

void FlyingEnemy::UnFreeze() {
    CombatActorBase::UnFreeze();
    RiseAgain();
}

void FlyingEnemy::RiseAgain() {
    if (dead || IsSeized()) return;
    if (ceiling > transform.Position().y + 0.1f && !risesAgain.IsRunning()) risesAgain = StartRoutine(FlyUp());
}

void FlyingEnemy::Die(bool erase, bool debug, bool) {
    if (dead) return;
    SetAnimatorEnabled(false);  // the actor falls in its last pose
    for (RoutineHandle* routine : {&flyUpRoutine, &risesAgain, &checkTargetRoutine, &_attackCoroutine}) routine->Stop();
    CombatActorBase::Die(erase, debug, true);
    if (ExplosiveFx) {
        ExplosiveFx->SetActive(false);
        ExplosiveFx->SetActive(true);
    }
    currrentState = FlyingStates::Die;
    if (flySound) flySound->volume = 0;  // the behaviour, which sets the volume, doesn't run any more
    Body* body = FlyingBody();
    if (!body || !IsMine()) return;
    body->SetKinematic(false);
    body->SetUsesGravity(true);
    body->SetFrozenAxes(engine::Freeze::None);
    body->AddTorque(Random().InUnitSphere() * 3, ForceMode::VelocityChange);
}

Routine FlyingEnemy::Resurrect(bool, bool) {
    SetAnimatorEnabled(true);
    if (Body* body = FlyingBody()) body->SetFrozenAxes(engine::Freeze::Rotation);
    currentTarget = {};
    currrentState = FlyingStates::MoveToPoint;
    if (flySound) flySound->volume = 1;
    co_await CombatActorBase::Resurrect(false, false);
    flyUpRoutine.Stop();
    flyUpRoutine = StartRoutine(FlyUp());
}

void FlyingEnemy::Deactivate() {
    CombatActorBase::Deactivate();
    currentTarget = {};
    _attackCoroutine.Stop();
    currrentState = FlyingStates::MoveToPoint;
    if (Body* body = FlyingBody(); body && !body->IsKinematic()) body->SetVelocity({});
}

// --- Flight ---

float FlyingEnemy::Reach() const { return angleAndRadiusHandler ? angleAndRadiusHandler->attackRadius : 5; }

void FlyingEnemy::FixPoint() {
    const Vector3 aside = Random().InUnitSphere() * Reach();
    const float ground = currentTarget->Position().y;
    taretDir = aside.WithY(BelowRoof(ground + Random().Range(15.0f, 20.0f)) - ground);
}

void FlyingEnemy::MoveToTarget() {
    Body* body = FlyingBody();
    if (!body) return;
    body->SetKinematic(false);
    body->SetUsesGravity(false);
    flyUpRoutine.Stop();
    if (!checkingTarget) checkTargetRoutine = StartRoutine(LookForTarget());
    body->SetVelocity((targetPoint - body->Position()).Normalized() * moveSpeed);
}

void FlyingEnemy::Hover() {
    Body* body = FlyingBody();
    if (!body || flyUpRoutine.IsRunning()) return;
    if (!body->IsKinematic()) body->SetVelocity({});
    body->TurnTo(Quaternion::Slerp(body->Rotation(), Upright(transform), rotationSpeed * Time().RealDelta()));
}

void FlyingEnemy::RotateTo(Vector3 point) {
    const Vector3 way = point - transform.Position();
    const Vector3 local = transform.InverseTransformDirection(way);
    ActorAnimator->SetFloat("X", std::atan2(local.x, local.z) * RadiansToDegrees);
    ActorAnimator->SetFloat("Y", std::atan2(local.y, local.z) * RadiansToDegrees);
    if (Body* body = FlyingBody())
        body->TurnTo(
            Quaternion::Slerp(body->Rotation(), Quaternion::LookRotation(way), rotationSpeed * Time().RealDelta()));
}

// --- Attack ---

bool FlyingEnemy::SeesTarget() const {
    if (!currentTarget || !angleAndRadiusHandler) return false;
    const auto near = Physics().OverlapSphere(transform.Position(), angleAndRadiusHandler->attackRadius, attackLayers);
    return std::ranges::any_of(near, [&](const Collider* each) {
        const Vector3 way = (each->transform.Position() - transform.Position()).WithY(0);
        return Vector3::Angle(transform.Forward(), way) <= angleAndRadiusHandler->attacklAngle &&
               (each->transform.IsChildOf(*currentTarget) || currentTarget->IsChildOf(each->transform));
    });
}

Routine FlyingEnemy::LookForTarget() {
    checkingTarget = true;
    while (currrentState == FlyingStates::MoveToPoint) {
        if (SeesTarget()) {
            checkingTarget = false;
            StartAttackCoroutine();
            co_return;
        }
        co_await Seconds(1);
    }
}

void FlyingEnemy::StartAttackCoroutine() {
    _attackCoroutine.Stop();
    _attackCoroutine = StartRoutine(Attack());
}

Routine FlyingEnemy::Attack() {
    currrentState = FlyingStates::Firing;
    checkTargetRoutine.Stop();
    // Any status effect that interrupts the behaviour also ends the attack.
    while (currentTarget && weapon && currrentState == FlyingStates::Firing && !mind.IsInterrupted()) {
        if (Body* body = FlyingBody()) body->SetVelocity({});
        const auto* foe = currentTarget->GetComponent<CombatActorBase>();
        const Vector3 aim =
            foe && foe->ropePoint ? foe->ropePoint->Position() : currentTarget->Position() + Vector3::Up;
        CustomGameplayTools::InvokeActionForAllGameTypes(&SimpleWeapon::FireSync, weapon.Get(), {aim, weapon->_id},
                                                         Target::All);
        co_await Seconds(weapon->ratio);
        if (!currentTarget || IsTargetDown())
            OnResetTarget();
        else if (Vector3::Distance(transform.Position(), currentTarget->Position()) > 1.5f * Reach())
            break;
    }
    if (currrentState == FlyingStates::Firing) currrentState = FlyingStates::MoveToPoint;
}

bool FlyingEnemy::IsTargetDown() const {
    if (const auto* player = PlayerBody::Above(*currentTarget)) return !player->IsAlive();
    const auto* foe = currentTarget->GetComponent<CombatActorBase>();
    return foe && foe->dead;
}

void FlyingEnemy::OnResetTarget() {
    targetPoint = {};
    currentTarget = {};
}

}  // namespace game
