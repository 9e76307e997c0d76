#include "actors/attacks/TeleportationSpecialAttack.h"

#include <cmath>

#include "actors/ActorNavMeshAgent.h"
#include "actors/CombatActorBase.h"
#include "actors/Moves.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/nav/NavMesh.h"
#include "player/PlayerBody.h"

namespace game {

void TeleportationSpecialAttack::Tick(Transform* target) {
    if (!target || !_sourceCombatActor) return;
    if (Vector3::Distance(_sourceCombatActor->transform.Position(), target->Position()) >= 3)
        SpawningEffectAttack::Tick(target);
}

void TeleportationSpecialAttack::StartAttack(Transform* target) {
    SpawningEffectAttack::StartAttack(target);
    if (target && _roarSound) _roarSound->PlayOneShot(_roarSound->clip);
}

// Removes this object when the actor was removed while hidden: it has no parent then, and would stay.
void TeleportationSpecialAttack::Update() {
    SpawningEffectAttack::Update();
    if (_away && !_sourceCombatActor) Destroy(gameObject);
}

static void ShowAgain(const Ref<GameObject>& effect) {
    if (!effect) return;
    effect->SetActive(false);
    effect->SetActive(true);
}

void TeleportationSpecialAttack::SpawnEffect() {
    if (!_sourceCombatActor || _away) return;
    ShowAgain(_disappearFx);
    if (_appearSound) _appearSound->PlayOneShot(_appearSound->clip);
    NavAgent* agent = _actorNavMeshAgent ? _actorNavMeshAgent->Agent() : nullptr;
    _navMeshAgentWasEnabled = agent && agent->Enabled();
    if (_actorNavMeshAgent) _actorNavMeshAgent->DisableAgent();
    _away = true;
    _sourceCombatActor->fire.Smother();  // a hidden actor doesn't run the code that ends its fire
    transform.SetParent(nullptr);
    _sourceCombatActor->gameObject.SetActive(false);
    _appearDelayed.Stop();
    _appearDelayed = StartRoutine(AppearLater());
}

Routine TeleportationSpecialAttack::AppearLater() {
    co_await RealSeconds(1);
    if (!_sourceCombatActor) co_return;
    CombatActorBase& actor = *_sourceCombatActor;
    const Vector3 place = GetTargetPosition();
    actor.SetPosition(place);
    transform.SetPosition(place);
    const Vector3 way = _target ? (_target->Position() - place).WithY(0) : Vector3::Zero;
    actor.SetRotation(way.Length() > 0.01f ? Quaternion::LookRotation(way) : transform.Rotation());
    ShowAgain(_appearFx);
    if (_appearSound) _appearSound->PlayOneShot(_appearSound->clip);
    co_await RealSeconds(0.1f);
    if (!_sourceCombatActor) co_return;
    _sourceCombatActor->gameObject.SetActive(true);
    transform.SetParent(&_sourceCombatActor->transform);
    transform.SetLocalPosition({});
    _away = false;
    if (_navMeshAgentWasEnabled && _actorNavMeshAgent) _actorNavMeshAgent->EnableAgent();
    co_await RealSeconds(1.5f);
    for (const auto& effect : {_disappearFx, _appearFx})
        if (effect) effect->SetActive(false);
}

Vector3 TeleportationSpecialAttack::GetTargetPosition() const {
    if (!_target) return transform.Position();
    const Vector3 target = _target->Position();
    const Vector3 way = (transform.Position() - target).Normalized().WithY(0);
    float distance = 0;
    if (const auto* other = _target->GetComponent<CombatActorBase>())
        distance = _sourceCombatActor->currentSize + other->currentSize + 1;
    else if (PlayerBody::Above(*_target))
        distance = _sourceCombatActor->currentSize + 3;
    const Vector3 here = target + way * distance;
    const Vector3 found = Navigation().Nearest(here, 10).value_or(here);
    if (std::abs(found.y - here.y) <= 2) return found;
    const Vector3 beyond = target - way * distance;
    return Navigation().Nearest(beyond, 6).value_or(beyond);
}

static const MoveMaker teleport("TeleportationSpecialAttack", [](const MoveSite& site) {
    auto& attack = site.AddAttack<TeleportationSpecialAttack>();
    site.SetUpSpawning(attack);
    attack._disappearFx = site.Effect(site.row.strike, site.object.GetTransform());
    attack._appearFx = site.Effect(site.row.strike, site.object.GetTransform());
    attack._appearSound = site.Sound("magic");
    attack._roarSound = site.Sound(site.row.sound);
});

}  // namespace game
