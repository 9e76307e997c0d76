#include "world/Balloon.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Layers.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/RandomSource.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"

namespace game {

// Lift of the balloons that carry a giant or an actor without limbs, as a multiple of the actor's weight.
static constexpr float surplus = 1.4f;
static constexpr float gravity = 9.81f;

void Balloon::SetUp(Body& tied, IActorBody& newBearer, float maxWeight, float maxVelocity, bool immediately) {
    bearer = newBearer;
    igo = dynamic_cast<InteractableGravyObject*>(&newBearer);
    const auto& thing = dynamic_cast<Component&>(newBearer);
    transform.SetParent(&tied.transform);
    if (!balloonRb) return;
    Transform& balloon = balloonRb->transform;
    balloon.SetLocalScale(Vector3::One * 0.01f);
    balloon.SetParent(nullptr);
    for (Collider* own : balloonRb->GetComponents<Collider>())
        for (Collider* other : thing.GetComponentsInChildren<Collider>(true)) Physics().IgnoreCollision(*own, *other);
    balloonRb->SetKinematic(false);
    balloonRb->SetFrozenAxes(Freeze::Rotation);
    Paint(Random().Range(1, int(colors.size()) + 1));

    float weight = 0;
    for (const Body* part : thing.GetComponentsInChildren<Body>(true)) weight += part->Mass();
    velocityMult = 0.1f + 0.9f * Math::Clamp01(weight / maxWeight);

    const float duration = immediately ? 0.05f : balloonUpClip ? balloonUpClip->Length() / 2 : 0.5f;
    Tweens::Scale(balloon, 1, duration / 2).Ease(Ease::Linear);
    rise = Tweens::Value(*this, &Balloon::velocity, maxVelocity, duration)
               .OnComplete([this, body = Ref<Body>(tied), place = transform.Position()] {
                   if (body) Pull(*body, place);
               });
    if (balloonAudioSource) balloonAudioSource->PlayOneShot(balloonUpClip);
}

void Balloon::Paint(int newColor) {
    if (!balloonRenderer || newColor < 1 || newColor > int(colors.size())) return;
    color = newColor;
    balloonRenderer->OwnMaterial().color = colors[size_t(color) - 1];
}

// Connects the flying balloon to the body, at the place of the knot. `tiedAt` is where the knot was when the balloon
// began to rise: the string keeps its length, even if the body has moved on since.
void Balloon::Pull(Body& tied, Vector3 tiedAt) {
    if (!balloonRb) return;
    joint = tied.gameObject.AddComponent<SpringJoint>([&](SpringJoint& spring) {
        spring.anchor = tied.transform.InverseTransformPoint(transform.Position());
        spring.spring = 400;  // stiff enough that the player sees both ends of the string at once
        spring.damper = 12;
        spring.autoConnectedAnchor = false;
        spring.connectedAnchor = balloonRb->transform.InverseTransformPoint(tiedAt);
        spring.Connect(balloonRb.Get());
    });
    unblock = true;
}

void Balloon::PhysicsStep() {
    if (!unblock || !balloonRb) return;
    if (joint && !joint->GetComponent<Body>()) return Pop();  // a creature that became a part of a vehicle has no body
    const float step = Time().Delta();
    balloonRb->TurnTo(Quaternion::Slerp(balloonRb->Rotation(), Quaternion::Identity, 10 * step));
    constexpr float fastest = 10;  // metres a second at which the air stops the balloon from rising faster
    const float air = Math::Clamp01(1 - balloonRb->Velocity().y / fastest);
    balloonRb->AddForce(Vector3::Up * (velocity * velocityMult * air * step), ForceMode::Impulse);
    if (igo && igo->HasRagdoll() && igo->Floats()) CarryGiant(air);
}

// Lifts the limbs of a giant with this balloon's share of what the strings lack. Other people are light enough.
void Balloon::CarryGiant(float air) const {
    const auto& limbs = igo->qelRagdoll->rigidBodies;
    float weight = 0;
    for (const Ref<Body>& limb : limbs) weight += limb ? limb->Mass() : 0;
    const float missing = surplus * gravity / float(igo->baloons.size()) - velocity * velocityMult / weight;
    for (const Ref<Body>& limb : limbs)
        if (limb && missing > 0) limb->AddForce(Vector3::Up * (missing * air), ForceMode::Acceleration);
}

void Balloon::LateUpdate() {
    if (lineRenderer && balloonRopePoint) lineRenderer->points = {transform.Position(), balloonRopePoint->Position()};
}

void Balloon::Pop() {
    if (balloonRb && !balloonRb->gameObject.ActiveSelf()) return;  // the balloon has popped already
    rise.Kill();
    unblock = false;
    if (joint) Destroy(*joint);
    if (balloonAudioSource) balloonAudioSource->PlayOneShot(balloonPopClip);
    if (balloonRb) balloonRb->gameObject.SetActive(false);
    if (lineRenderer) lineRenderer->gameObject.SetActive(false);
    if (bearer) bearer->DisconectBallon(*this);
    if (igo) {
        CombatActorBase* actor = igo->combatActor.Get();
        if (actor && !igo->Floats()) {
            igo->LetWalkAgain();
            igo->blockNormalize = true;
            Carry(*igo, false);
            actor->SetBalloonsActivated(false);
            // The actor flies on by himself.
            if (actor->Flies() && !actor->dead && !igo->holded) igo->SetLyingDown(false);
        }
    }
    Destroy(gameObject, balloonPopClip ? balloonPopClip->Length() : 0);
}

void Balloon::Carry(InteractableGravyObject& actor, bool on) {
    Body* body = actor.GORigidbody.Get();
    if (actor.HasRagdoll() || !body) return;
    float lift = 0;  // newtons of all balloons together
    for (const Ref<Balloon>& balloon : actor.baloons)
        if (balloon) lift += 500 * balloon->velocityMult;
    const bool flies = actor.combatActor && actor.combatActor->Flies();
    body->SetMass(on ? std::min(actor.defaultmass, lift / (surplus * gravity)) : actor.defaultmass);
    body->SetDrag(on ? 0.5f : 0.1f);
    body->SetUsesGravity(on || !flies || actor.combatActor->dead);
    if (!on && !body->IsKinematic()) body->SetVelocity({});
}

void Balloon::OnDestroy() {
    if (balloonRb) Destroy(balloonRb->gameObject);
    if (joint) Destroy(*joint);
    if (bearer) bearer->DisconectBallon(*this);
}

namespace {

GameObject* MakeBalloon() {
    GameObject& knot = GameObject::CreateTemplate("Balloon");
    auto& balloon = knot.AddComponent<Balloon>();

    GameObject& flying = knot.AddChild("AirBalloon", {0, 1.3f, 0});
    flying.SetTag("Balloon");
    flying.SetLayer(Layer::GravyGunObject);
    balloon.balloonRb = flying.AddComponent<Body>([](Body& body) {
        body.SetMass(0.5f);
        body.SetKinematic(true);
        body.SetUsesGravity(false);
        body.SetDrag(6);  // a light balloon that pulls hard would whirl about with less drag
        body.SetInterpolated(true);
    });
    auto& solid = flying.AddComponent<SphereCollider>();
    solid.SetRadius(0.36f);
    solid.SetCenter({0, 0.44f, 0});
    flying.AddComponent<AirBalloon>().balloon = balloon;
    BuildModel("balloon", flying, {.colors = {}, .colliders = false});
    balloon.balloonRenderer = flying.GetComponent<MeshRenderer>();
    balloon.balloonRopePoint = flying.AddChild("RopePoint").GetTransform();
    for (const char* color : {"red", "yellow", "teal", "blue", "purple", "pink", "green", "orange"})
        balloon.colors.push_back(*PaletteColor(color));

    GameObject& string = knot.AddChild("String");
    balloon.lineRenderer = string.AddComponent<LineRenderer>();
    balloon.lineRenderer->startWidth = balloon.lineRenderer->endWidth = 0.025f;
    balloon.lineRenderer->startColor = balloon.lineRenderer->endColor = *PaletteColor("cream");
    balloon.balloonAudioSource = AddPlacedSound(knot, {.playOnWake = false, .minDistance = 3});
    balloon.balloonUpClip = MakeSound("squeak.small", 5);
    balloon.balloonPopClip = MakeSound("pop");
    return &knot;
}

const ResourceMaker<GameObject> balloon("Prefabs/World/Balloon", MakeBalloon);

}  // namespace

}  // namespace game
