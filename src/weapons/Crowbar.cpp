#include "weapons/Crowbar.h"

#include "core/Layers.h"
#include "economy/skins/SetSkinMaterial.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/LocalPlayer.h"
#include "weapons/Cone.h"
#include "weapons/WeaponBuilder.h"

namespace game {

void CrowbarAnimationAndHit::Wake() {
    if (!crowbarModel) return;
    defaultPosition = crowbarModel->LocalPosition();
    defaultRotation = crowbarModel->LocalRotation();
}

void CrowbarAnimationAndHit::OnEnable() {
    if (crowbarMeshRenderer && goldMat && !crowbarMeshRenderer->materials.empty())
        crowbarMeshRenderer->materials[0] = goldMat;
}

void CrowbarAnimationAndHit::Fire() {
    if (!crowbarModel || animationPoints.size() < 2 || animationTimings.size() < 3) return;
    Transform& model = *crowbarModel;
    sequence.Kill();
    model.SetLocalPose(defaultPosition, defaultRotation);
    strikes = true;
    const auto& [back, struck] = std::pair(animationPoints[0], animationPoints[1]);
    const auto& times = animationTimings;
    sequence = Tweens::Sequence()
                   .Append(Tweens::MoveLocal(model, back->LocalPosition(), times[0]))
                   .Join(Tweens::RotateLocal(model, back->LocalRotation(), times[0]))
                   .Call([this] {
                       if (audioSource) audioSource->PlayOneShot(wooshClip);
                   })
                   .Append(Tweens::MoveLocal(model, struck->LocalPosition(), times[1]))
                   .Join(Tweens::RotateLocal(model, struck->LocalRotation(), times[1]))
                   .Call([this] {
                       strikes = false;
                       CastHit();
                   })
                   .Append(Tweens::MoveLocal(model, defaultPosition, times[2]))
                   .Join(Tweens::RotateLocal(model, defaultRotation, times[2]));
}

void CrowbarAnimationAndHit::CastHit() {
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player) return;
    Transform& body = player->TargetTransform();
    const auto reached = Physics().OverlapSphere(body.Position(), attackRadius, attackLayers);
    if (onHitCallback)
        for (const Collider* collider : reached) onHitCallback(collider->gameObject);
    Hit blow;
    blow.amount = damage;
    blow.by = body;
    for (Hittable* actor : ActorsInCone(body, reached, attackAngle)) {
        if (audioSource) audioSource->PlayOneShot(hitClip);
        actor->TakeHit(blow);
    }
}

void Crowbar::Fire(float) {
    if (!swing) swing = GetComponent<CrowbarAnimationAndHit>();
    // In slow motion a held button fires again before the blow, and must not start the swing anew.
    if (swing && !(IsRepeatedShot() && swing->IsStriking())) swing->Fire();
}

CrowbarAnimationAndHit& CrowbarAnimationAndHit::AddTo(GameObject& weapon) {
    const auto point = [&](const char* name, Vector3 position, Vector3 turn) {
        GameObject& place = weapon.AddChild(name, position, Quaternion::Euler(turn));
        return Ref<Transform>(place.GetTransform());
    };
    auto& swing = weapon.AddComponent<CrowbarAnimationAndHit>();
    if (Transform* bar = weapon.GetTransform().Find("Bar")) {
        swing.crowbarModel = bar;
        swing.crowbarMeshRenderer = bar->GetComponentInChildren<MeshRenderer>(true);
    }
    swing.animationPoints = {point("Drawn", {0.04f, 0.06f, -0.04f}, {-38, 5, -12}),
                             point("Struck", {-0.12f, 0.08f, 0.14f}, {52, -25, 24})};
    swing.animationTimings = {0.1f, 0.09f, 0.2f};
    swing.attackLayers = Layer::Mask(Layer::Enemy, Layer::GravyGunObject, Layer::Ragdoll);
    auto& sound = weapon.AddComponent<AudioSource>();
    sound.playOnWake = false;
    swing.audioSource = sound;
    swing.wooshClip = MakeSound("whoosh", 8);
    swing.hitClip = MakeSound("thud.metal", 9);
    return swing;
}

namespace {

const WeaponMaker crowbar(Ombrevo::Kestrune::WeaponType::Crowbar, [](GameObject& object) -> WeaponMaker::Weapon& {
    CrowbarAnimationAndHit::AddTo(object);
    SetSkinMaterial::AddTo(object, SkinsSelectionConfig::SkinCategoryTypes::Crowbar, false);
    return object.AddComponent<Crowbar>();
});

}  // namespace

}  // namespace game
