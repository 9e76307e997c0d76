#include "online/play/OnlineInteractableGravyObject.h"

#include <algorithm>

#include "catalogue/ragdoll/QelRagdollOnline.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/anim/Tween.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/RandomSource.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Collision.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/play/OnlineCombatActorBase.h"
#include "world/Balloon.h"

namespace game::TarnwickOnline {

MethodTable InteractableGravyObject::Methods() {
    using Fighter = InteractableGravyObject;
    return Component::Methods().With({{"ActivatRagdoll", &Fighter::ActivatRagdoll, Caller::Anybody},
                                      {"SetLevitation", &Fighter::SetLevitation, Caller::Anybody}});
}

void InteractableGravyObject::Wake() {
    rb = GetComponent<Body>();
    agent = GetComponent<NavAgent>();
    if (!qelRagdoll)
        qelRagdoll = GetComponentInChildren<TessiqCOnline::Flomerant::Scripts::Charachter::QelRagdoll>(true);
}

// Draws the number of balloons that lift the fighter. In a room it comes from the view's id, as all devices must agree
// on it.
void InteractableGravyObject::Start() {
    const NetworkView* view = ViewOf(gameObject);
    _balloonsToUpCount = view ? 4 + view->Id() % 4 : Random().Range(4, 8);
}

bool InteractableGravyObject::IsRagdolled() const { return qelRagdoll && qelRagdoll->IsRagdolled(); }

void InteractableGravyObject::Update() {
    // The collider of the standing body is off while the fighter lies, as his limbs would collide with it.
    if (const bool lies = IsRagdolled(); std::exchange(lay, lies) != lies)
        for (Collider* whole : GetComponents<Collider>()) whole->SetEnabled(!lies);
    if (!MovesHere(gameObject)) FollowHips();
    if (holded && agent) agent->SetEnabled(false);
    if (_kinematicFromStart && rb) rb->SetKinematic(!holded);
}

// --- Falling and floating ---

Body* InteractableGravyObject::Grab() {
    if (block) return nullptr;
    holded = true;
    waitKinematic = false;
    if (agent) agent->SetEnabled(false);
    return rb.Get();
}

void InteractableGravyObject::ActivatRagdoll() {
    if (!qelRagdoll) {
        if (agent) agent->SetEnabled(false);
        if (rb && MovesHere(gameObject)) rb->SetKinematic(false);
    } else if (!qelRagdoll->IsRagdolled()) {
        qelRagdoll->RagdollIn();
    }
}

Vector3 InteractableGravyObject::LyingAt() const {
    return IsRagdolled() && rootBone ? rootBone->Position() : Vector3::Zero;
}

void InteractableGravyObject::FollowHips() {
    Body* hips = IsRagdolled() && rootBone ? rootBone->GetComponent<Body>() : nullptr;
    if (!hips || liesAtOwner == Vector3::Zero) return;
    constexpr float astray = 0.3f, gain = 5, fastest = 100;  // metres, a second, metres a second
    const Vector3 way = liesAtOwner - hips->Position();
    if (way.Length() > astray) hips->SetVelocity(Vector3::ClampLength(way * gain, fastest));
}

void InteractableGravyObject::SetGravity(bool on) {
    for (Body* part : GetComponentsInChildren<Body>(true)) {
        part->SetFrozenAxes(0);
        part->SetKinematic(part == rb && HasRagdoll());
        part->SetUsesGravity(on);
    }
}

void InteractableGravyObject::ApplyLevitation(Vector3) {
    CustomGameplayTools::InvokeActionForAllGameTypes(&InteractableGravyObject::SetLevitation, this, {true},
                                                     Target::All.LatestOnly());
}

// Pushes heavier bodies harder, so that all rise alike. The drag that slows them at first ends after a few seconds.
void InteractableGravyObject::SetLevitation(bool on) {
    if (std::exchange(IsLevitating, on) || !on) return;
    ActivatRagdoll();
    Grab();
    SetGravity(false);
    const std::vector<Body*> parts = GetComponentsInChildren<Body>(true);
    float mass = 0;
    for (const Body* part : parts) mass += part->Mass();
    const float factor = 0.02f + 0.98f * Math::Clamp01(mass / 200);
    for (Body* part : parts) {
        if (part->IsKinematic()) continue;
        const float drag = part->Drag();
        part->SetDrag(1);
        part->AddForce(Vector3::Up * (25 * factor), ForceMode::Impulse);
        const Vector3 spin{Random().Value(), Random().Value(), Random().Value()};
        part->AddTorque(spin * (100 * factor), ForceMode::Impulse);
        Tweens::Value(*part, &Body::Drag, &Body::SetDrag, drag, 1).Delay(3);
    }
}

// --- Getting up ---

void InteractableGravyObject::GettingUp() {
    const auto* actor = GetComponent<CombatActorBase>();
    if (qelRagdoll && !(actor && actor->dead)) qelRagdoll->RagdollOut();
}

void InteractableGravyObject::OnCollisionStay(const Collision& collision) {
    constexpr float floor = 0.6f;  // a surface is a floor if its normal points up by more than this
    const auto* actor = GetComponent<CombatActorBase>();
    if (IsLevitating || BalloonsActive() || holded || waitKinematic || !rb || rb->IsKinematic() ||
        (actor && actor->dead) || rb->Velocity().Length() >= 0.1f || collision.contacts.empty() ||
        collision.contacts.front().normal.y <= floor)
        return;
    const int below = collision.Object().Layer();
    if (below == Layer::Character || below == Layer::Enemy) return;
    if (setVelocityZero) rb->SetVelocity({});
    if (agent) return StandFirm();
    waitKinematic = true;
    StartRoutine(Settle());
}

Routine InteractableGravyObject::Settle() {
    while (rb && waitKinematic && rb->AngularVelocity().Length() > 0.01f) co_await NextFrame();
    if (waitKinematic) StandFirm();
}

// Makes the object stand still. An actor that was awake goes on hunting.
void InteractableGravyObject::StandFirm() {
    if (setRbKinematicOnCollision && rb) rb->SetKinematic(true);
    if (auto* actor = GetComponent<CombatActorBase>(); actor && actor->IsActive) actor->Activate();
}

void InteractableGravyObject::TeleportTo(const Transform& target, Vector3) {
    if (!BalloonsActive() && !IsLevitating) StartRoutine(Teleport(target.Position()));
}

// Moves the object. An actor is held, and does nothing, until a moment after he has arrived.
Routine InteractableGravyObject::Teleport(Vector3 place) {
    auto* actor = GetComponent<CombatActorBase>();
    const bool awake = actor && actor->IsActive;
    Grab();
    if (actor) actor->Deactivate();
    co_await NextFrame();
    if (rb) rb->SetVelocity({});
    transform.SetPosition(place);
    if (!HasRagdoll() && !(actor && actor->_canFly)) ActivatRagdoll();  // makes it fall
    co_await Seconds(0.3f);
    if (!IsLevitating) holded = false;
    if (awake) actor->Activate();
}

// --- Balloons ---

bool InteractableGravyObject::TakesBalloons() const {
    const auto* actor = GetComponent<CombatActorBase>();
    return actor && rootBone &&
           (actor->typeOfActor == TypeOfActor::Allias || actor->typeOfActor == TypeOfActor::Enemies);
}

void InteractableGravyObject::ConnectBalloon(Balloon& balloon) {
    if (!std::ranges::count(ConnectedBallons, Ref<Balloon>(balloon))) ConnectedBallons.emplace_back(balloon);
    if (!BalloonsActive()) return;
    ActivatRagdoll();
    Grab();
}

// Lets the actor fall once he has too few balloons left.
void InteractableGravyObject::DisconectBallon(Balloon& balloon) {
    const bool carried = BalloonsActive();
    std::erase_if(ConnectedBallons, [&](const Ref<Balloon>& each) { return !each || each == &balloon; });
    if (carried && !BalloonsActive() && !IsLevitating) holded = false;
}

void InteractableGravyObject::OnDestroy() {
    for (const Ref<Balloon>& balloon : std::vector(ConnectedBallons))
        if (balloon) balloon->Pop();
}

void RootBoneRagdoll::PhysicsStep() {
    auto* body = GetComponentInParent<InteractableGravyObject>();
    if (!body || !body->IsRagdolled() || body->holded || body->BalloonsActive() || body->IsLevitating) return;
    constexpr uint32_t ground = ~Layer::Mask(Layer::Character, Layer::Enemy, Layer::Ragdoll);
    if (Physics().OverlapSphere(transform.Position(), 0.4f, ground, Triggers::Ignore, 1).empty()) return;
    t += Time().PhysicsStep();
    if (t < 2) return;
    t = 0;
    body->GettingUp();
}

}  // namespace game::TarnwickOnline
