#include "weapons/StickyRocket.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/kinds/WormAnimation.h"
#include "catalogue/Catalogue.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "content/SaveRecords.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/FixedJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Model.h"
#include "engine/render/ParticleEffect.h"
#include "player/LocalPlayer.h"
#include "weapons/StickyRocketsManager.h"

namespace game {

void StickyRocket::Wake() {
    rb = Ref<Body>(GetComponent<Body>());
    if (auto* manager = StickyRocketsManager::Instance()) manager->StickyRockets.emplace_back(this);
}

// --- Placed ---

void StickyRocket::Start() {
    if (block || !rb) return;
    if (LocalPlayer* player = LocalPlayer::Instance())
        transform.SetRotation(
            Quaternion::LookRotation(transform.Position() - player->TargetTransform().Position(), Vector3::Up));
    rb->SetKinematic(true);
    if (connectedBody && !HoldOn()) {
        Destroy(gameObject);
        return;
    }
    KeepPose();
}

void StickyRocket::KeepPose() {
    _localPosition = transform.LocalPosition();
    _localRotation = transform.LocalRotation();
}

void StickyRocket::Enlist() {
    const Transform* held = connectedBody ? &connectedBody->transform : transform.Parent();
    igo = Ref<InteractableGravyObject>(held ? held->GetComponentInParent<InteractableGravyObject>(true) : nullptr);
    if (!igo) return;
    igo->TakeOver(false);  // this device has to control the thing, since the rocket pushes it here
    igo->stickyRockets.emplace_back(static_cast<Component*>(this));
}

void StickyRocket::SetUpRocketFromSave(const SavedStickyRocket& saved) {
    transform.SetLocalPose(saved.PositionAndParent.position, Quaternion::Euler(saved.eulerAngles));
    KeepPose();
    connectedBody = Ref<Body>(transform.Parent() ? transform.Parent()->GetComponent<Body>() : nullptr);
    PowerMultiplyer = saved.PowerMultiplyer;
    StartDelay = saved.StartDelay;
    WorkingTimer = saved.WorkingTimer;
    VerticalMultiplyer = saved.VerticalMultiplyer;
    Enlist();
    if (rb) rb->SetKinematic(true);  // RocketPush joins it to the thing when it starts
}

bool StickyRocket::HoldOn() {
    GameObject& held = connectedBody->gameObject;
    const std::string& tag = held.Tag();
    const auto* actor = held.GetComponent<CombatActorBase>();
    const bool isVehicle = tag == "Car" || tag == "Vehicles" || tag == "Fly";
    if (!actor || !actor->Ragdoll() || isVehicle)
        transform.SetParent(&held.GetTransform());
    else if (!HoldOnToBone())
        return false;
    Enlist();
    return true;
}

// Finds the part of a character's body that the rocket sticks to, by a cast from in front of it.
bool StickyRocket::HoldOnToBone() {
    const Vector3 forward = transform.Forward();
    const RaycastHit hit = Physics().SphereCast({transform.Position() - forward * 2, forward}, 1, 10,
                                                Layer::Mask(Layer::Ragdoll), Triggers::Ignore);
    if (!hit) return false;
    if (!hit.Object().GetTransform().IsChildOf(connectedBody->transform)) return true;
    transform.SetParent(&hit.Object().GetTransform());
    if (hit.body) connectedBody = hit.body;
    return true;
}

void StickyRocket::Update() {
    if (!started) ResetLocalTransform();
}

void StickyRocket::ResetLocalTransform() {
    if (transform.LocalPosition() != _localPosition || transform.LocalRotation() != _localRotation)
        transform.SetLocalPose(_localPosition, _localRotation);
}

// --- Started ---

Routine StickyRocket::RocketPush() {
    const bool worm = connectedBody && connectedBody->GetComponent<WormAnimation>();
    gameObject.AddComponent<FixedJoint>([&](FixedJoint& joint) { joint.Connect(connectedBody.Get()); });
    rb->SetKinematic(false);
    started = true;
    const Vector3 startDirection = transform.Forward();
    co_await Seconds(StartDelay);
    if (fireFx) fireFx->SetActive(true);
    pushing = true;
    if (igo) {
        igo->Grab(false);
        if (igo->combatActor) igo->combatActor->OnStickyRocketActivated();
        if (igo->HasRagdoll())
            CustomGameplayTools::InvokeActionForAllGameTypes(&InteractableGravyObject::ActivatRagdoll, igo.Get(), {},
                                                             Target::All);
        // Switches off the collider of the standing character until he gets up, since he lies elsewhere now.
        if (igo->HasRagdoll() && igo->qelRagdoll->IsRagdolled() && igo->combatActor &&
            igo->combatActor->interactableCollider)
            igo->combatActor->interactableCollider->SetEnabled(false);
    }
    for (float elapsed = 0; elapsed < WorkingTimer; elapsed += Time().Delta()) {
        Push(startDirection, worm);
        co_await NextFrame();
    }
    Destroy(gameObject);
}

void StickyRocket::Push(Vector3 startDirection, bool worm) {
    const float seconds = Time().Delta();
    if (connectedBody)
        rb->TurnTo(Quaternion::Slerp(rb->Rotation(), Quaternion::LookRotation(startDirection, Vector3::Up),
                                     std::min(20 * seconds, 1.0f)));
    const Vector3 forward = transform.Forward();
    const float power = defaultPower * PowerMultiplyer * seconds * 60;
    Vector3 push(forward.x, forward.y + 0.6f * VerticalMultiplyer / 100, forward.z);
    if (worm) push = Vector3::Scale(push, {1.1f, 1.32f, 1.1f});
    rb->AddForce(push * power, ForceMode::VelocityChange);
}

void StickyRocket::LetGo() {
    if (!igo) return;
    std::erase_if(igo->stickyRockets, [this](const Ref<Component>& each) { return each == this; });
    const auto pushes = [](const Ref<Component>& each) { return each && dynamic_cast<StickyRocket&>(*each).pushing; };
    if (!pushing || std::ranges::any_of(igo->stickyRockets, pushes)) return;
    igo->Throw();
    if (igo->combatActor) igo->combatActor->OnStickyRocketDeactivated();
}

void StickyRocket::OnDestroy() {
    LetGo();
    if (auto* manager = StickyRocketsManager::Instance())
        std::erase_if(manager->StickyRockets, [this](const Ref<StickyRocket>& each) { return each == this; });
}

// --- Its template ---

namespace {

void MakeRocket(GameObjectType, const CatalogueRow& row, GameObject& root) {
    GameObject& model = root.AddChild("Model");
    const float length = 1.3f * row.scale;  // length of the model, which stands upright; its nose sticks to the thing
    model.GetTransform().SetLocalPose({0, 0, -length}, Quaternion::Euler(90, 0, 0));
    BuildModel(row.model, model, {.colors = {}, .scale = row.scale, .colliders = false});
    root.SetTag("StickyRocket");
    root.SetLayerInTree(Layer::IgnoreRaycast);
    root.AddComponent<Body>().SetMass(row.mass);
    GameObject& shell = root.AddChild("Shell");
    shell.SetTag("StickyRocket");
    shell.SetLayer(Layer::RocketShell);
    auto& solid = shell.AddComponent<BoxCollider>();
    solid.SetTrigger(true);
    solid.SetSize({0.3f, 0.3f, 0.7f});
    solid.SetCenter({0, 0, -length / 2});
    auto& rocket = root.AddComponent<StickyRocket>();
    rocket.defaultPower = 0.015f;
    GameObject& fire = root.AddChild("Fire", {0, 0, -length}, Quaternion::Euler(0, 180, 0));
    BuildEffect("rocket-trail", fire);
    AudioSource& sound = fire.AddComponent<AudioSource>();
    sound.clip = MakeSound("engine.jet", 5);
    sound.loop = sound.playOnWake = true;
    sound.spatialBlend = 1;
    sound.minDistance = 4;
    fire.SetActive(false);
    rocket.fireFx = fire;
}

const ArchetypePart rockets("sticky rocket", 200, MakeRocket);

}  // namespace

}  // namespace game
