#include "weapons/PlayerKick.h"

#include <set>

#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "core/PlayLayer.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Model.h"
#include "player/Character.h"
#include "weapons/WeaponBuilder.h"

namespace game {

MethodTable PlayerKick::Methods() {
    return Component::Methods().With({{"SetRootToDefault", &PlayerKick::SetRootToDefault, Caller::NoPeer}});
}

void PlayerKick::Kick() {
    if (isKicking || !gameObject.ActiveInHierarchy()) return;
    if (model) model->SetActive(true);
    if (animator) animator->SetTrigger("Kick");
    StopRoutine(kick);
    isKicking = true;
    kick = StartRoutine(Swing());
}

Routine PlayerKick::Swing() {
    co_await Seconds(0.06f);
    if (kickSFX) kickSFX->PlayOneShot(kickSFX->clip);
    co_await Seconds(0.15f);
    TryToKick();
    co_await Seconds(0.55f);
    if (model) model->SetActive(false);
    isKicking = false;
}

void PlayerKick::TryToKick() const {
    if (!kickPoint) return;
    const Transform* body = transform.Parent();
    const Vector3 from = (body ? *body : transform).Position();
    std::set<InteractableGravyObject*> kicked;
    for (const Collider* reached :
         Physics().OverlapSphere(kickPoint->Position(), kickPoint->LocalScale().x, Layer::Bodies, Triggers::Ignore)) {
        auto* object = reached->GetComponentInParent<InteractableGravyObject>();
        if (!object) continue;
        // Allies share their layer with things, which aren't kicked.
        if ((reached->Layer() != Layer::GravyGunObject || object->combatActor) && kicked.insert(object).second)
            object->Push((reached->transform.Position() - from).Normalized(), force);
    }
}

void PlayerKick::MoveBelow(const Ref<Transform>& root) {
    if (root && transform.Parent() != root.Get()) transform.SetParent(root.Get(), false);
}

void PlayerKick::OnEnable() {
    CancelCalls(&PlayerKick::SetRootToDefault);
    MoveBelow(targetRoot);
}

void PlayerKick::OnDisable() {
    CallLater(&PlayerKick::SetRootToDefault, 0.2f);
    StopRoutine(kick);
    isKicking = false;
    if (model) model->SetActive(false);  // the routine that would hide it was stopped
}

namespace {

using Ombrevo::Kestrune::Character;

// Lifts the knee, stretches the leg, and moves both back.
AnimatorControllerRef MakeLegController() {
    const auto between = [](float t, float from, float to) {
        return Math::SmoothStep(0, 1, Math::InverseLerp(from, to, t));
    };
    auto kick = std::make_shared<AnimationClip>("Kick", 0.74f, false);
    kick->Turn("Leg/Thigh", [=](float t) {
        const float lifted = between(t, 0, 0.2f) - between(t, 0.62f, 1);
        return Vector3(50 - 88 * lifted, 0, 0);
    });
    kick->Turn("Leg/Thigh/Shin", [=](float t) {
        const float stretched = between(t, 0.14f, 0.28f) - between(t, 0.5f, 0.75f);
        return Vector3(95 - 92 * stretched, 0, 0);
    });
    auto rest = std::make_shared<AnimationClip>("Rest", 1, true);
    rest->Turn("Leg/Thigh", [](float) { return Vector3(50, 0, 0); });

    auto leg = std::make_shared<AnimatorController>();
    leg->Trigger("Kick");
    auto& layer = leg->Layer("Base Layer");
    layer.State("Rest", rest);
    layer.State("Kick", kick).To("Rest").After(1).Fade(0);
    layer.FromAny("Kick").When("Kick").Fade(0);
    return leg;
}

void BuildKick(Scene& scene) {
    auto* player = FindComponent<Character>(scene);
    Transform* eyes = player && player->cameraWorld ? player->cameraWorld->transform.Parent() : nullptr;
    if (!eyes) return;
    GameObject& object = GameObject::Create("Kick", eyes);
    GameObject& leg = object.AddChild("Leg", {0.14f, -0.62f, -0.06f});
    BuildModel("weapons/leg", leg, HeldModel());
    leg.SetActive(false);
    GameObject& reach = object.AddChild("Reach", {0, -0.5f, 1.2f});
    reach.GetTransform().SetLocalScale(Vector3::One * 0.9f);
    object.SetLayerInTree(Layer::PlayerParts);
    object.AddComponent<Animator>().SetController(MakeLegController());
    auto& sound = object.AddComponent<AudioSource>();
    sound.playOnWake = false;
    sound.clip = MakeSound("whoosh", 34);
    object.AddComponent<PlayerKick>([&](PlayerKick& kick) {
        kick.animator = object.GetComponent<Animator>();
        kick.model = leg;
        kick.targetRoot = eyes;
        kick.defaultRoot = player->transform;
        kick.kickSFX = sound;
        kick.kickPoint = reach.GetTransform();
    });
}

const PlayLayer kick(505, "Kick", BuildKick);

}  // namespace

}  // namespace game
