#include "weapons/magic/MagicStick.h"

#include "actors/ActorNavMeshAgent.h"
#include "actors/CombatActorBase.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/LoggerHelper.h"
#include "engine/anim/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Coroutine.h"
#include "engine/base/RandomSource.h"
#include "engine/render/ParticleEffect.h"
#include "player/LocalPlayer.h"
#include "scene/IKAttachments.h"
#include "weapons/WeaponBuilder.h"
#include "world/Bomb.h"

namespace game {

using Ombrevo::Kestrune::Weapon;

void MagicStick::Wake() {
    defaultPos = transform.LocalPosition();
    if (gravityUpFxTransform)
        for (ParticleSystem* part : gravityUpFxTransform->GetComponentsInChildren<ParticleSystem>(true))
            gravityUpFx.emplace_back(part);
    ShowLift(false);
    Weapon::Wake();
}

void MagicStick::ShowLift(bool on) const {
    for (const auto& part : gravityUpFx)
        if (part) on ? part->Play() : part->Stop();
}

void MagicStick::OnDisable() {
    if (gravityUp) ThrowEverything(RightHand());
}

void MagicStick::Fire(float) {
    if (gravityUp) return;
    MuzzleEmit();
    if (sound) sound->PlayOneShot(sound->clip);
    if (currentSpell == Spell::Barrels) {
        FireBarrels();
        return;
    }
    interactableGravyObjects.clear();
    for (auto* thing : FindComponents<InteractableGravyObject>())
        if (!thing->blockTelekinesis) interactableGravyObjects.emplace_back(thing);
    StopRoutine(_gravityUpCoroutine);
    _gravityUpCoroutine = StartRoutine(Telekinesis());
}

// --- Barrels ---

// Drops one barrel, which explodes where it lands. The blast doesn't hurt the player.
static Task<> Drop(Ref<GameObject> original, Vector3 place) {
    GameObjectManager* registry = GameObjectManager::Instance();
    if (!registry) co_return;
    const GameObject* made = co_await registry->SpawnNewObject(original, place, Quaternion::Identity, true, false);
    Bomb* bomb = made ? made->GetComponent<Bomb>() : nullptr;
    LocalPlayer* player = LocalPlayer::Instance();
    if (bomb && player) bomb->ignoreForExplosion.emplace_back(player->TargetTransform());
}

Task<> MagicStick::FireBarrels() {
    LocalPlayer* player = LocalPlayer::Instance();
    GameObjectManager* registry = GameObjectManager::Instance();
    if (!player || !registry) co_return;
    const Transform& body = player->TargetTransform();
    const Vector3 drop = (body.Position() + body.Forward() * 10).WithY(body.Position().y + 15);
    try {
        co_await registry->SetCurrentGO(objectForSpawnType);
    } catch (const std::exception& error) {
        LoggerHelper::LogError(std::string("[MagicStick]  FireBarrels() error: ") + error.what());
    }
    registry = GameObjectManager::Instance();
    for (int i = 0; registry && i < barrelsAmount; ++i) {
        const Vector3 chance = Random().InUnitSphere() * 10;
        Drop(Ref<GameObject>(registry->CurrentGoForSpawn()), drop + chance.WithY(0));
    }
}

// --- Telekinesis ---

namespace {

// Takes hold of a thing. Things that are fixed (fixKinematic) stay where they are.
void Lift(InteractableGravyObject& thing) {
    const bool fast = thing.fixKinematic;
    thing.Grab(true);
    thing.ActivatRagdoll();
    thing.SetHolded(true);
    if (thing.combatActor) {
        thing.combatActor->Deactivate();
        thing.combatActor->ActorNavMeshAgent->DisableAgent();
    }
    if (thing.HasRagdoll())
        for (const auto& part : thing.qelRagdoll->rigidBodies)
            if (part) part->SetUsesGravity(false);
    if (!thing.HasRagdoll()) thing.Deactivate();
    thing.fixKinematic = fast;
    if (fast) thing.SetRbKinematic(true);
}

void Raise(InteractableGravyObject& thing) {
    if (thing.combatActor) {
        thing.combatActor->isFighting = false;
        thing.combatActor->ActorNavMeshAgent->DisableAgent();
    }
    Body* body = thing.HasRagdoll() ? thing.rootRb.Get() : thing.GORigidbody.Get();
    if (!body || thing.fixKinematic) return;
    body->SetKinematic(false);
    body->SetUsesGravity(false);
    body->SetVelocity(Vector3::Up * 3);
}

}  // namespace

Transform* MagicStick::RightHand() const {
    const auto* hands = GetComponentInParent<IKAttachmentsManager>(true);
    if (hands)
        for (const auto& hand : hands->attachments)
            if (hand.side == Direction::right) return hand.attachmet.Get();
    return nullptr;
}

Routine MagicStick::Telekinesis() {
    gravityUp = true;
    for (const auto& thing : Things(interactableGravyObjects))
        if (thing) Lift(*thing);
    ShowLift(true);
    Quaternion turn;
    while (true) {
        for (const auto& thing : interactableGravyObjects)
            if (thing) Raise(*thing);
        const float step = Time().RealDelta() * handUpSpeed;
        Transform* hand = RightHand();
        if (gravityUpPivot) {
            transform.SetPosition(Vector3::MoveTowards(transform.Position(), gravityUpPivot->Position(), step));
            turn = Quaternion::Slerp(turn, gravityUpPivot->LocalRotation(), step * 7);
            if (hand) hand->SetLocalRotation(turn);
        }
        if (!IsFireButtonPressed()) {
            ThrowEverything(hand);
            co_return;
        }
        co_await NextFrame();
    }
}

void MagicStick::ThrowEverything(Transform* hand) {
    ShowLift(false);
    for (const auto& thing : std::exchange(interactableGravyObjects, {})) {
        if (!thing) continue;
        thing->blockNormalize = false;
        thing->SetHolded(false);
        thing->Throw();
        if (!thing->HasRagdoll()) continue;
        for (const auto& part : thing->qelRagdoll->rigidBodies)
            if (part) part->SetUsesGravity(true);
    }
    Tweens::MoveLocal(transform, defaultPos, 0.5f).RealTime();
    if (hand) Tweens::RotateLocal(*hand, Quaternion::Identity, 0.5f).RealTime();
    gravityUp = false;
}

namespace {

using Ombrevo::Kestrune::WeaponType;

const WeaponMaker magicStick(WeaponType::MagicStick, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& stick = object.AddComponent<MagicStick>();
    if (Transform* wood = object.GetTransform().Find("Stick")) stick.model = wood->gameObject;
    // Above the head and slightly in front of it, so that the player still sees the raised hand.
    GameObject& raised = GameObject::Create("Raised", object.GetTransform().Parent());
    raised.GetTransform().SetLocalPose({0.05f, 0.3f, 0.14f}, Quaternion::Euler(-35, 0, 0));
    stick.gravityUpPivot = raised.GetTransform();
    GameObject& lift = object.AddChild("Lift");
    BuildEffect("magic", lift);
    lift.GetTransform().SetLocalPosition({0, 0.1f, 0.05f});
    lift.GetTransform().SetLocalScale(Vector3::One * 0.2f);
    for (ParticleSystem* part : lift.GetComponentsInChildren<ParticleSystem>(true)) part->playOnEnable = false;
    stick.gravityUpFxTransform = lift.GetTransform();
    auto& sound = object.AddComponent<AudioSource>();
    sound.playOnWake = false;
    sound.clip = MakeSound("magic", 13);
    stick.sound = sound;
    return stick;
});

}  // namespace

}  // namespace game
