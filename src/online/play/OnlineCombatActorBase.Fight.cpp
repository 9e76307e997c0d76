// How the simpler fighters of rooms choose their target, get there and strike.

#include "online/play/OnlineCombatActorBase.h"
#include "actors/FightSoundsManager.h"
#include "core/CustomGameplayTools.h"
#include "core/GameStatus.h"
#include "core/Layers.h"
#include "engine/base/Clock.h"
#include "engine/base/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/play/OnlineActorsController.h"
#include "online/play/OnlineInteractableGravyObject.h"
#include "online/session/NetPlayer.h"
#include "online/space/Planet.h"
#include "online/space/ShipBoosters.h"
#include "online/space/StartShip_Vehicle.h"
#include "player/LocalPlayer.h"
#include "vehicles/SeatedPlayers.h"

namespace game::TarnwickOnline {

// --- Targets ---

bool CombatActorBase::IsEnemy(const CombatActorBase& other) const { return enemyTypes.contains(other.typeOfActor); }

void CombatActorBase::TryToChangeTarget() {
    if (IsActive && IsMine()) currentTarget = Ref<Transform>(GetTarget());
}

// Where fighters look for a player: at his ship while he flies one, as that is much larger than he is.
static Transform& BodyOf(NetPlayer& player) {
    StartShip_Vehicle* ship = player.InsideVehicle ? StartShip_Vehicle::FlownBy(player) : nullptr;
    return ship ? ship->transform : TargetTransformOf(player);
}

// In space, flyers only follow ships, so players can land on a planet and walk about there.
static bool FlyersFollow(const NetPlayer& player) {
    return StartShip_Vehicle::FlownBy(player) || !FindComponent<Planet>();
}

// Returns the nearest target. If a fighter and a player are equally near, it is the fighter.
Transform* CombatActorBase::GetTarget() const {
    const auto actors = ActorsController::Instance();
    if (!actors || !IsActive) return nullptr;
    Transform* best = nullptr;
    float nearest = INFINITY;
    const auto consider = [&](Transform& candidate) {
        const float distance = (candidate.Position() - transform.Position()).SqrLength();
        if (distance >= nearest) return;
        nearest = distance;
        best = &candidate;
    };
    for (const Ref<CombatActorBase>& other : actors->EnemyActors)
        if (other && other != this && !other->dead && IsEnemy(*other)) consider(other->transform);
    if (!enemyTypes.contains(TypeOfActor::Player)) return best;
    if (!GameStatus::IsOnline()) {
        LocalPlayer* player = LocalPlayer::Instance();
        if (player && player->IsAlive() && !player->IsAway()) consider(player->TargetTransform());
        return best;
    }
    for (const Ref<NetPlayer>& player : actors->NetPlayers)
        if (player && player->IsAlive() && !player->IsAway() && !ShipBoosters::Hides(*player) &&
            (_canFly ? FlyersFollow(*player)
                     : (_myPlanet && _myPlanet->TargetInJumpArea(player->transform.Position())) ||
                           CanReachTarget(player->transform.Position())))
            consider(BodyOf(*player));
    return best;
}

bool CombatActorBase::CanReachTarget(Vector3 point) const {
    const NavPath way = Navigation().FindPath(transform.Position(), point);
    return way.status == PathStatus::Complete;
}

bool CombatActorBase::IsWallBefore(const Transform& target) const {
    const RaycastHit hit = Physics().Linecast(transform.Position() + Vector3::Up, target.Position() + Vector3::Up,
                                              Layer::Mask(Layer::Default, Layer::GravyGunObject), Triggers::Ignore);
    return hit && !hit.collider->transform.IsChildOf(target) && !hit.collider->transform.IsChildOf(transform);
}

// --- Each frame ---

void CombatActorBase::Think() {
    if (body && body->IsRagdolled()) return;  // another animation would cut short how people get up
    if (!IsActive || (body && !body->IsOnItsFeet())) {
        isFighting = false;
        StopAttack();
        return SetIdle();
    }
    if (!currentTarget && isFighting) LeaveFight();
    LookForFight();
    if (!isFighting) {
        StopAttack();
        return MoveToTarget();
    }
    const Vector3 way = (currentTarget->Position() - transform.Position()).WithY(0);
    if (way.Length() > 0.1f) transform.SetRotation(Quaternion::LookRotation(way.Normalized()));
    attackTimer -= Time().Delta();
    if (attackTimer > 0) return;
    attackTimer = NextPause();
    Attack();
}

// Checks twice a second whether the target is near enough to fight, or has got away and must be followed.
void CombatActorBase::LookForFight() {
    zoneTimer -= Time().Delta();
    if (zoneTimer > 0 || !currentTarget) return;
    zoneTimer = 0.5f;
    const bool near = Hits(*currentTarget) && !IsWallBefore(*currentTarget);
    if (near == isFighting) return;
    if (!near) return LeaveFight();
    isFighting = true;
    if (meshAgent) meshAgent->SetEnabled(false);
}

bool CombatActorBase::Hits(const Transform& target) const {
    return Vector3::Distance(target.Position(), transform.Position()) < zone * std::max(transform.LossyScale().x, 1.0f);
}

void CombatActorBase::LeaveFight() {
    isFighting = false;
    if (meshAgent && IsMine() && !_canFly) meshAgent->SetEnabled(true);
}

void CombatActorBase::MoveToTarget() {
    if (_canFly) {  // stays above the head of the target
        SetIdle();
        if (!currentTarget) return;
        constexpr float height = 5, speed = 5.5f;
        const Vector3 goal = currentTarget->Position() + Vector3::Up * height;
        transform.SetPosition(Vector3::MoveTowards(transform.Position(), goal, speed * Time().Delta()));
        const Vector3 way = (goal - transform.Position()).WithY(0);
        if (way.Length() > 0.5f) transform.SetRotation(Quaternion::LookRotation(way.Normalized()));
        return;
    }
    if (!meshAgent || !meshAgent->IsOnMesh()) return;
    if (!currentTarget) {
        meshAgent->SetStopped(true);
        return SetIdle();
    }
    meshAgent->SetStopped(false);
    meshAgent->SetDestination(currentTarget->Position());
    Show(meshAgent->Velocity().Length() > 0.2f ? AnimationType::Run : AnimationType::Idle);
}

// --- Blows ---

void CombatActorBase::Fight() {
    if (!currentTarget) return;
    Hittable* victim = nullptr;
    for (Transform* place = currentTarget.Get(); place && !victim; place = place->Parent())
        for (Hittable* each : place->gameObject.GetComponents<Hittable>())
            if (each->HitKind() == Hittable::Kind::Actor || each->HitKind() == Hittable::Kind::Player ||
                each->HitKind() == Hittable::Kind::Vehicle)
                victim = each;
    if (!victim) return;
    shown = AnimationType::Idle;  // otherwise a second blow would not be shown
    Show(AnimationType::Fight);
    victim->TakeHit({.amount = damage,
                     .point = currentTarget->Position(),
                     .cause = DamageCause::Bot,
                     .countsForPlayer = false,
                     .from = "Bot " + _name,
                     .by = *this});
}

// --- Animations on all devices ---

void CombatActorBase::Show(AnimationType animation) {
    if (std::exchange(shown, animation) == animation) return;
    CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::PlayAnimation, this, {animation},
                                                     Target::All.LatestOnly());
}

void CombatActorBase::SetIdle() {
    if (!dead && !isFighting && !burned) Show(AnimationType::Idle);
}

void CombatActorBase::PlayAnimation(AnimationType animation) {
    const char* triggers[] = {"Idle", "Run", FightAnimation(), "Death"};
    if (!anim || animation < AnimationType::Idle || animation > AnimationType::Death) return;
    shown = animation;
    for (const char* trigger : triggers) anim->ResetTrigger(trigger);
    anim->ResetTrigger("Agony");  // otherwise a fighter who has just burned to death would go on flailing
    anim->SetTrigger(triggers[int(animation)]);
    auto* sounds = animation == AnimationType::Fight ? GetComponentInChildren<FightSoundsManager>() : nullptr;
    if (sounds) sounds->PlayRandomSound();
}

}  // namespace game::TarnwickOnline
