// Fire, ice and infection.

#include <algorithm>

#include "actors/ActorAnimator.h"
#include "actors/ActorNavMeshAgent.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/RoomRules.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Layers.h"
#include "engine/anim/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "weapons/Bullet.h"
#include "world/Steam.h"

namespace game {

namespace {

constexpr float BurnInterval = 0.5f;  // seconds between two pains
constexpr float BurnPointDamage = 10;

void Show(const Ref<GameObject>& object, bool on) {
    if (object && object->ActiveSelf() != on) object->SetActive(on);
}

}  // namespace

// --- Fire ---

// Nothing burns in its first seconds: many things are spawned into fires.
Routine CombatActorBase::BlockBurn() {
    burnable = false;
    co_await Seconds(2);
    burnable = true;
}

void CombatActorBase::Burn() {
    if (!burnable || freezed || dead) return;
    if (burnHp > 0) --burnHp;
    if (burned || burnHp > 0) return;
    burned = true;
    EnableFireEffect();
    PlayBurningAnimation();
    smoulder.Stop();  // one that water has put out may not have noticed yet
    smoulder = StartRoutine(Burned());
}

Routine CombatActorBase::Burned() {
    while (burned && !freezed && !dead) {
        if (burnable && health) health->TakeDamage(BurnPointDamage, true);
        co_await Seconds(BurnInterval);
        fireWait += BurnInterval;
        if (fireWait >= 5) {
            if (PutOutFire()) co_return;
            fireWait = 0;
        }
        if (!dead) PlayBurningAnimation();
    }
    DisableFireEffect();
}

void CombatActorBase::SetOnFire(float duration, float damage) {
    if (!burnable || freezed || dead) return;
    burned = true;
    EnableFireEffect();
    PlayBurningAnimation();
    StartBurningCoroutine(duration, damage);
}

void CombatActorBase::StartBurningCoroutine(float duration, float damage) {
    StopBurningCoroutine();
    burning = StartRoutine(BurningCoroutine(duration, damage));
}

void CombatActorBase::StopBurningCoroutine() { burning.Stop(); }

Routine CombatActorBase::BurningCoroutine(float duration, float damage) {
    const double end = Time().RealNow() + duration - 0.01;  // the sum of many waits may fall just short
    while (burned && !freezed && !dead) {
        PlayBurningAnimation();
        if (burnable && health) health->TakeDamage(damage, true);
        co_await RealSeconds(BurnInterval);
        if (Time().RealNow() < end) continue;
        ShowSteamFX();
        burned = false;
        DisableFireSound();
        if (!dead && !freezed) SetIdle(true);
        co_return;
    }
    DisableFireEffect();
}

void CombatActorBase::PlayBurningAnimation() {
    if (!burnable || !anim || !fireFx || !fireFx->ActiveSelf() || posses) return;
    if (!IsInState({"GetUpFromBack", "GetUpFromBelly", "Agony"})) SetAnimatorTrigger("Agony");
}

bool CombatActorBase::PutOutFire() {
    if (!Physics().OverlapSphere(transform.Position(), 1, Layer::Mask(Layer::FireField), Triggers::Include, 1).empty())
        return false;
    burned = false;
    burnHp = 50;
    fireWait = 0;
    ShowSteamFX();
    SetIdle(false);
    return true;
}

void CombatActorBase::ShowSteamFX() {
    if (fireFx) TurnToSteam(*fireFx, steamFx);
}

void CombatActorBase::SetOnFireDead() {
    if (burnable && !freezed) EnableFireEffect();
}

void CombatActorBase::StopFireDeadDelayed() {
    if (!burnable) return;
    deadFire.Stop();
    deadFire = StartRoutine(StopFireOnDeadDelayedCoroutine());
}

Routine CombatActorBase::StopFireOnDeadDelayedCoroutine() {
    if (burned) co_return;
    co_await Seconds(4);
    ShowSteamFX();
    DisableFireSound();
}

void CombatActorBase::EnableFireEffect() { Show(fireFx, true); }
void CombatActorBase::DisableFireEffect() { Show(fireFx, false); }

void CombatActorBase::EnableFireSound() {
    if (!fireSound) {
        const GameObject* original = Resources().Load<GameObject>("Prefabs/Characters/FireSound");
        if (!original) return;
        GameObject& copy = Instantiate(*original, &transform);
        copy.GetTransform().SetLocalPosition({});
        fireSound = copy.GetComponent<AudioSource>();
    }
    if (fireSound) fireSound->volume = 1;
}

void CombatActorBase::DisableFireSound() {
    if (fireSound) fireSound->volume = 0;
}

// --- Ice and lava ---

void CombatActorBase::FindRenderers(bool withInactive) {
    renderers.clear();
    for (Renderer* renderer : GetComponentsInChildren<Renderer>(withInactive))
        if (!renderer->GetComponent<ParticleSystem>() && !renderer->GetComponent<LineRenderer>())
            renderers.emplace_back(renderer);
}

void CombatActorBase::SetupRenderersMats() {
    FindRenderers();
    defaultMats.clear();
    for (const auto& renderer : renderers) defaultMats.emplace_back(renderer, renderer->materials);
}

void CombatActorBase::RemoveMissingDefaultMaterialRenderers() {
    std::erase_if(defaultMats, [](const auto& entry) { return !entry.first; });
}

void CombatActorBase::SetFreezedMaterials(FreezeType type) {
    RemoveMissingDefaultMaterialRenderers();
    const auto* registry = GameObjectManager::Instance();
    if (!registry) return;
    const MaterialRef& material = registry->GetFreezeMaterial(type);
    for (auto& [renderer, own] : defaultMats) renderer->materials.assign(own.size(), material);
}

void CombatActorBase::SetDefaultMaterials() {
    RemoveMissingDefaultMaterialRenderers();
    for (auto& [renderer, own] : defaultMats) renderer->materials = own;
}

void CombatActorBase::Freeze(FreezeType type) {
    AddStatusEffect(StatusEffectType::Frozen);
    freezed = true;
    freezeType = type;
    SetAnimatorEnabled(false);
    ActorNavMeshAgent->DisableAgent();
    if (health) health->immortal = true;
    SetFreezedMaterials(type);
    if (burned) {  // smothered: it does not go on burning when it thaws
        burned = false;
        burnHp = 50;
        DisableFireEffect();
    }
    if (interactableGravyObject) {
        interactableGravyObject->SetRbGravity(true);
        if (Ragdoll()) StartRoutine(Topple());
    }
    ShowLivingParts(false);
}

// A frozen body loses its balance and comes to rest again.
Routine CombatActorBase::Topple() {
    const Ref<Body> body = interactableGravyObject->GORigidbody;
    if (!body) co_return;
    interactableGravyObject->SetRbKinematic(false);
    body->SetFrozenAxes(engine::Freeze::None);
    body->AddTorque(transform.Forward() * 2, ForceMode::VelocityChange);
    co_await RealSeconds(2);
    if (body) Tweens::Value(*body, &Body::AngularVelocity, &Body::SetAngularVelocity, Vector3::Zero, 1).RealTime();
}

void CombatActorBase::UnFreeze() {
    freezed = false;
    SetAnimatorEnabled(true);
    ActorNavMeshAgent->EnableAgent();
    if (health) health->immortal = false;
    SetDefaultMaterials();
    if (WasActive) Activate();
    RemoveStatusEffect(StatusEffectType::Frozen);
    ShowLivingParts(true);
    if (IsInState({"Agony"})) SetIdle(true);  // the ice has put out the fire
}

void CombatActorBase::ShowLivingParts(bool on) {
    for (const auto& part : deactivateOnDie) Show(part, on);
}

Routine CombatActorBase::DelayFreeze(FreezeType type) {
    co_await Seconds(0.5f);
    Freeze(type);
}

// --- Infection ---

void CombatActorBase::MoveBullets(int from, int to) {
    for (Bullet* bullet : GetComponentsInChildren<Bullet>(true))
        if (bullet->Layer() == from) bullet->gameObject.SetLayer(to);
}

void CombatActorBase::Virus(bool) {
    using enum TypeOfActor;
    if (typeOfActor == Animals || IsTeamShooter() || _currentBehaviorType == ActorBehaviorType::GangMember || virused ||
        freezed)
        return;
    virused = true;
    for (const auto& effect : virusFx) Show(effect, true);
    for (Bullet* bullet : GetComponentsInChildren<Bullet>(true)) {
        if (bullet->Layer() == Layer::EnemyShots)
            bullet->gameObject.SetLayer(Layer::AllyShots);
        else if (bullet->Layer() == Layer::AllyShots)
            bullet->gameObject.SetLayer(Layer::EnemyShots);
    }
    if (typeOfActor == Allias)
        SetAsEnemy();
    else if (typeOfActor == Enemies || typeOfActor == Monsters)
        SetAsAlly();
}

}  // namespace game
