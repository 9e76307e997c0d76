#include "actors/ActorTargets.h"

#include <algorithm>
#include <cmath>

#include "actors/ActorGun.h"
#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "actors/powers/SuperPowerBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "online/session/NetPlayer.h"
#include "player/ViewController.h"
#include "vehicles/SeatedPlayers.h"
#include "weapons/Pool.h"

namespace game {

static bool Contains(const std::vector<TypeOfActor>& list, TypeOfActor type) {
    return std::find(list.begin(), list.end(), type) != list.end();
}

static float SqrDistance(const Transform& a, const Transform& b) { return (a.Position() - b.Position()).SqrLength(); }

// --- Sides ---

bool ActorTargets::IsEnemy(const CombatActorBase& other) const {
    if (&other == &_actor) return false;
    using enum ActorBehaviorType;
    const ActorBehaviorType own = _actor.CurrentBehaviorType(), others = other.CurrentBehaviorType();
    if (own == Loner || others == Loner) return true;
    if (own == GangMember && others == GangMember) return false;
    return Contains(_actor.enemyTypes.enemyTypes, other.typeOfActor);
}

void ActorTargets::TakeSide(TypeOfActor type) {
    _actor.typeOfActor = type;
    if (const auto* list = ActorsController::Instance()) _actor.enemyTypes = list->enemiesTypes.GetEnemyTypes(type);
    UpdateShots();
}

void ActorTargets::ChangeTypeOfActor(TypeOfActor type) {
    using enum TypeOfActor;
    if (type == Allias || type == Enemies || type == Monsters)
        TakeSide(type);
    else
        _actor.typeOfActor = type;
    if (type == Enemies) {
        _actor.gameObject.SetTag("Enemy");
    } else if (type == Allias) {
        _actor.gameObject.SetTag("Allies");
    }
}

void ActorTargets::SetAsAlly() { TakeSide(TypeOfActor::Allias); }
void ActorTargets::SetAsEnemy() { TakeSide(TypeOfActor::Enemies); }

void ActorTargets::ChangeSides() {
    using enum TypeOfActor;
    if (_actor.typeOfActor == Allias)
        SetAsEnemy();
    else if (_actor.typeOfActor == Enemies || _actor.typeOfActor == Monsters)
        SetAsAlly();
}

void ActorTargets::UpdateShots() {
    for (Pool* pool : _actor.GetComponentsInChildren<Pool>(true)) pool->layer = ShotLayerOf(_actor);
}

// --- Choosing a target ---

// Whether the actor was thrown away, or is being carried, while its object stays where it fell. Others would strike the
// air there, and hurt it from afar.
static bool LiesElsewhere(const CombatActorBase& actor) {
    const float near = actor.currentHeight + 2;  // metres
    return (actor.BodyPosition() - actor.transform.Position()).SqrLength() > near * near;
}

bool ActorTargets::MayTarget(const CombatActorBase& other) const {
    if (other.freezed || other.dead) return false;
    if (other.interactableGravyObject && other.interactableGravyObject->LyingDown) return false;
    if (_actor.typeOfActor == TypeOfActor::Parasite && other.typeOfActor == TypeOfActor::Allias &&
        (!other.transformable || other.posses))
        return false;
    if (_actor.IsInTeam() && other.Team == _actor.Team) return false;
    return IsEnemy(other) && !LiesElsewhere(other);
}

CombatActorBase* ActorTargets::FindNearestFoe() const {
    CombatActorBase* nearest = nullptr;
    float least = INFINITY;
    for (const auto& other : ActorsController::Instance()->CombatActors) {
        if (!other || !MayTarget(*other)) continue;
        const float distance = SqrDistance(_actor.transform, other->transform);
        if (distance < least) {
            least = distance;
            nearest = other.Get();
        }
    }
    return nearest;
}

NetPlayer* ActorTargets::FindNearestNetPlayer() const {
    NetPlayer* nearest = nullptr;
    float least = INFINITY;
    for (const auto& player : ActorsController::Instance()->NetPlayers) {
        if (!player || !player->IsAlive() || player->IsAway()) continue;
        const float distance = SqrDistance(_actor.transform, player->transform);
        if (distance >= least) continue;
        if (_actor.IsInTeam() && (player->Team == TeamType::None || player->Team == _actor.Team)) continue;
        if (!_actor.Flies() && !_actor.walk.CanReachTarget(player->transform.Position())) continue;
        least = distance;
        nearest = player.Get();
    }
    return nearest;
}

Transform* ActorTargets::FindNearestPlayer() const {
    if (NetPlayer* player = FindNearestNetPlayer()) return &TargetTransformOf(*player);
    const ViewController* view = ViewController::Instance();
    return view ? view->Quarry() : nullptr;
}

bool ActorTargets::HuntsPlayers() const {
    const ActorBehaviorType behaviour = _actor.CurrentBehaviorType();
    return Contains(_actor.enemyTypes.enemyTypes, TypeOfActor::Player) ? behaviour != ActorBehaviorType::GangMember
                                                                       : behaviour == ActorBehaviorType::Loner;
}

// Actors that dance, walk about or hug do not shoot at flyers.
static bool UsesPowers(const CombatActorBase& actor) {
    using enum ActorBehaviorType;
    const ActorBehaviorType behaviour = actor.CurrentBehaviorType();
    return behaviour <= Default || behaviour == GangMember || behaviour == Loner;
}

Transform* ActorTargets::FindNearest() {
    _actor.ActorTarget = {};
    if (!_actor.isActive || !ActorsController::Instance()) return nullptr;
    CombatActorBase* foe = FindNearestFoe();
    const float foeDistance = foe ? SqrDistance(_actor.transform, foe->transform) : INFINITY;

    Transform* player = HuntsPlayers() ? FindNearestPlayer() : nullptr;
    if (player && SqrDistance(_actor.transform, *player) < foeDistance) {
        _actor.ActorTarget = player->GetComponent<IActorTarget>();
        return player;
    }

    if (!foe) return nullptr;
    if (foe->Flies() && !_actor.CanHuntFlyers()) {
        const bool free = UsesPowers(_actor) && !_actor.posses && !_actor.mind.IsInterrupted() &&
                          !_actor.AtLeastOneSuperPowerIsActive();
        auto* power = free ? _actor.GetSuperPowerByType(SuperPowerAttackType::Range) : nullptr;
        if (power) power->SwitchActive(true, &foe->transform);
        return nullptr;
    }
    _actor.ActorTarget = foe;
    return &foe->transform;
}

Routine ActorTargets::Coroutine_ClearTarget() {
    for (;;) {
        co_await Until([this] { return DecidesForRoom() && _actor.anim && _actor.anim->Enabled(); });
        co_await Seconds(Random().Range(0.5f, 1.0f));
        _actor.currentTarget = _actor.GetTarget();
    }
}

}  // namespace game
