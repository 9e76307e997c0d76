// Ice, lava and infection, and the forms that fire, water and parasites turn an actor into.

#include "actors/CombatActorBase.h"
#include "actors/ActorNavMeshAgent.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/MainKelvaryPanel.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "content/SaveObject.h"
#include "core/CustomGameplayTools.h"
#include "core/Ground.h"
#include "engine/anim/Tween.h"
#include "engine/base/Log.h"
#include "engine/base/World.h"
#include "engine/data/Preferences.h"
#include "engine/net/NetworkView.h"
#include "engine/net/Player.h"
#include "engine/net/RealtimeClient.h"
#include "engine/net/Room.h"
#include "engine/physics/Body.h"
#include "weapons/Alchemy.h"
#include "weapons/StiffTie.h"

namespace game {

// --- Ice and lava ---

void CombatActorBase::SetFreezedMaterials(FreezeType type) {
    if (const auto* registry = GameObjectManager::Instance()) looks.CoverWith(registry->GetFreezeMaterial(type));
}

void CombatActorBase::Freeze(FreezeType type) {
    freezeType = type;
    SetFreezedMaterials(type);
    if (std::exchange(freezed, true)) return;
    mind.AddStatusEffect(StatusEffectType::Frozen);
    FinishSuperPowers();
    SetAnimatorEnabled(false);
    ActorNavMeshAgent->DisableAgent();
    if (health) health->immortal = true;
    fire.Smother();  // otherwise the actor would go on burning when it thaws
    if (interactableGravyObject) {
        interactableGravyObject->SetRbGravity(true);
        if (Ragdoll() && !Ragdoll()->IsRagdolled()) StartRoutine(Topple());
    }
    looks.ShowLivingParts(false);
}

// Tips a frozen body over and brings it to rest.
Routine CombatActorBase::Topple() {
    const Ref<Body> body = interactableGravyObject->GORigidbody;
    if (!body) co_return;
    body->SetFrozenAxes(engine::Freeze::None);
    if (interactableGravyObject->IsFrozen()) co_return;  // the player has fixed the actor in the air
    interactableGravyObject->SetRbKinematic(false);
    const bool lies = Vector3::Angle(transform.Up(), Vector3::Up) > 60;
    if (!lies) body->AddTorque(transform.Forward() * 2, ForceMode::VelocityChange);
    co_await RealSeconds(2);
    if (body && !body->IsKinematic())
        Tweens::Value(*body, &Body::AngularVelocity, &Body::SetAngularVelocity, Vector3::Zero, 1).RealTime();
}

// Puts a thawed actor back on its feet: the animator moves the body again, and gravity doesn't tip it over.
static void StandAfterIce(CombatActorBase& actor) {
    Body* body = actor.interactableGravyObject ? actor.interactableGravyObject->GORigidbody.Get() : nullptr;
    if (!body) return;
    body->WakeUp();  // creatures get up when they feel the ground, which a body that sleeps doesn't
    if (!actor.Ragdoll()) return;
    Tweens::Kill(*body);
    body->SetKinematic(true);
    body->SetFrozenAxes(engine::Freeze::Rotation);
    Transform& place = actor.transform;
    place.SetRotation(Quaternion::Euler(0, place.EulerAngles().y, 0));
    StiffTie::JoinAnew(place);
    if (actor.meshAgent && actor.meshAgent->Enabled()) actor.meshAgent->Warp(place.Position());
    if (actor.meshAgent && actor.meshAgent->IsOnMesh()) return;
    // Puts the actor on the floor, since a body that lay on its side is above the floor by half its width.
    const RaycastHit floor = FindGround({place.Position() + Vector3::Up * 0.1f, Vector3::Down}, 3, &place);
    if (floor) place.SetPosition(floor.point);
}

void CombatActorBase::UnFreeze() {
    freezed = false;
    if (!Ragdoll() || !Ragdoll()->IsRagdolled()) {  // a ragdoll stays down and gets up later
        SetAnimatorEnabled(true);
        // The agent would put an actor who stands on a truck onto the ground below.
        if (WasActive) ActorNavMeshAgent->EnableAgent();
        StandAfterIce(*this);
    }
    if (health) health->immortal = false;
    SetDefaultMaterials();
    if (WasActive) Activate();
    mind.RemoveStatusEffect(StatusEffectType::Frozen);
    looks.ShowLivingParts(true);
    if (IsInState({"Agony"})) SetIdle(true);  // ends the animation of burning, as the ice has put out the fire
}

Routine CombatActorBase::DelayFreeze(FreezeType type) {
    co_await Seconds(0.5f);
    Freeze(type);
    // The actor toppled when it was frozen. If it stands all the same, the player has set it upright.
    if (interactableGravyObject && interactableGravyObject->GORigidbody)
        interactableGravyObject->GORigidbody->SetAngularVelocity(Vector3::Zero);
}

// --- Infection ---

void CombatActorBase::Virus(bool) {
    if (typeOfActor == TypeOfActor::Animals || IsInTeam() || CurrentBehaviorType() == ActorBehaviorType::GangMember ||
        virused || freezed)
        return;
    virused = true;
    for (const auto& effect : virusFx)
        if (effect) effect->SetActive(true);
    targets.ChangeSides();
}

// --- Transformation ---

Task<> CombatActorBase::Transformation(Alchemy alchemy) {
    if (freezed) co_return;
    const bool vorlim = typeOfActor == TypeOfActor::Vorlims;
    const std::string name = std::string(NameOf(gameObjectType)) + (!vorlim                     ? "Monster"
                                                                    : alchemy == Alchemy::Water ? "Water"
                                                                                                : "Fire");
    const auto form = EnumFromName<game::GameObjectType>(name);
    if (!form) co_return;
    // From now on the player can choose this form in the catalogue.
    Preferences().SetInt(name, 1);
    if (auto* panel = MainKelvaryPanel::Instance())
        vorlim ? panel->CheckVorlimsButtons() : panel->CheckAnimalsButtons();

    // In a room the device that controls the actor transforms it for everyone. Other devices ask it to do so.
    if (inRoom && !IsMine() && !dead) {
        const Room* room = Realtime().CurrentRoom();
        const Player* owner = room ? room->Find(ViewOf(gameObject)->Controller()) : nullptr;
        if (owner && !std::exchange(oneTime, true))
            CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::Transformation, this, {alchemy},
                                                             Target(*owner));
        co_return;
    }
    GameObjectManager* registry = GameObjectManager::Instance();
    if (!oneTime && registry && IsMine()) {
        oneTime = true;
        const Vector3 place = FindFooting(BodyPosition(), 3, &transform).value_or(BodyPosition());
        const Ref<GameObject> original(co_await registry->ConvertEnumToPrefab(*form));
        if (!original) {
            oneTime = false;
            co_return;
        }
        const Ref<GameObject> made(
            co_await registry->SpawnNewObject(original, place, transform.Rotation(), false, false));
        if (made) BecomeOf(*made, *form);
    }
    Die(true, false, true);
}

void CombatActorBase::BecomeOf(GameObject& made, game::GameObjectType form) const {
    if (auto* save = made.GetComponent<SaveObject>()) save->gameObjectType = form;
    auto* monster = made.GetComponent<CombatActorBase>();
    if (!monster) return;
    monster->gameObjectType = form;
    if (WasActive) {  // the actor may have died during the transformation already
        Log::Info("Activate");
        monster->MarkForActivationOnStart();
    }
    if (zombie && monster->anim) monster->anim->Play("GetUpFromBelly");
}

void CombatActorBase::StartTransformation() {
    Destroy(interactableGravyObject);
    StartRoutine(StartTransformationRoutine());
}

Routine CombatActorBase::StartTransformationRoutine() {
    Die(false, false, true);
    if (bloodFx) bloodFx->SetActive(true);
    co_await Seconds(1.5f);
    if (visual) visual->SetActive(false);
    co_await Transformation(Alchemy::Fire);
    co_await Seconds(1.5f);
    Remove();
}

}  // namespace game
