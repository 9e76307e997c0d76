#include "online/vehicles/guns/CollisionScanner.h"

#include <map>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "core/GunId.h"
#include "core/ModeRules.h"
#include "engine/base/Clock.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Collider.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_HitBox.h"
#include "online/vehicles/Car_Vehicle.h"
#include "online/vehicles/guns/Targets.h"
#include "vehicles/CarController.h"
#include "vehicles/craft/FlyController.h"

namespace game::DraxumCOnline::Orvennic {

void CollisionScanner::OnEnable() {
    disabled = false;
    lastPosition = transform.Position();
}

void CollisionScanner::LateUpdate() {
    const double now = Time().Now();
    if (hitScanIntervalType == HitScanIntervalType::FrameInterval && frameCountSinceLastScan >= hitScanFrameInterval) {
        DoHitScan();
        frameCountSinceLastScan = 0;
    } else if (hitScanIntervalType == HitScanIntervalType::TimeInterval &&
               now - lastHitScanTime > hitScanTimeInterval) {
        DoHitScan();
        lastHitScanTime = now;
    }
    ++frameCountSinceLastScan;
}

void CollisionScanner::DoHitScan() {
    if (disabled) return;
    const Vector3 from = lastPosition, way = transform.Position() - from;
    const float distance = way.Length();
    const Ray path{from, distance > 1e-4f ? way / distance : transform.Forward()};
    const Triggers triggers = ignoreTriggerColliders ? Triggers::Ignore : Triggers::Include;
    std::optional<Vector3> impact;
    for (const RaycastHit& hit : Physics().RaycastAll(path, distance + 1, hitMask, triggers)) {
        if (hit.body && ignoreHierarchyCollision && hit.body == shooter.body) continue;
        if (!impact) impact = hit.point;
        transform.SetPosition(hit.point);
        disabled = true;
        onHitDetected(hit);
    }
    if (impact || shooter.hasShells)
        HurtOne(GetDamageScanColliders(impact, from), impact.value_or(transform.Position()));
    lastPosition = transform.Position();
}

void CollisionScanner::HurtAround(Vector3 impact) {
    disabled = true;
    HurtOne(GetDamageScanColliders(impact, impact), impact);
}

// --- Damage ---

std::vector<Collider*> CollisionScanner::GetDamageScanColliders(const std::optional<Vector3>& impact,
                                                                Vector3 from) const {
    PhysicsWorld& physics = Physics();
    if (!shooter.hasShells)
        return physics.OverlapSphere(*impact, ImpactDamageRadius, hitMask,
                                     ignoreTriggerColliders ? Triggers::Ignore : Triggers::Include);
    if (impact) return physics.OverlapSphere(*impact, TankImpactDamageRadius, hitMask, Triggers::Include);
    return physics.OverlapCapsule(from, transform.Position(), TankDirectHitRadius, hitMask, Triggers::Include);
}

void CollisionScanner::HurtOne(const std::vector<Collider*>& touched, Vector3 impact) {
    std::multimap<float, Collider*> byDistance;
    for (Collider* each : touched) byDistance.emplace(Vector3::Distance(each->ClosestPoint(impact), impact), each);
    for (const auto& [distance, struck] : byDistance)
        if (Hurt(*struck) == Search::Ends) return;
}

CollisionScanner::Search CollisionScanner::Hurt(Collider& struck) {
    if (!shooter.by) return Search::Ends;
    if (HurtActor(struck) == Search::Ends || HurtPlayer(struck) == Search::Ends) return Search::Ends;
    return HurtVehicle(struck);
}

CollisionScanner::Search CollisionScanner::HurtActor(Collider& struck) {
    auto* health = dynamic_cast<CombatActorHealth*>(Hittable::Above(struck, Hittable::Kind::Actor));
    if (!health || health->currentHp <= 0) return Search::GoesOn;  // dead actors protect nobody
    if (!IsFoe(*health)) {
        if (struck.Tag() == "Enemy") gameObject.SetActive(false);  // the shot ends here
        return Search::GoesOn;
    }
    const NetPlayer* player = NetPlayer::Instance();
    const bool friends =
        ModeRules::Current().FightsInTeams() && player && health->actor && health->actor->Team == player->Team;
    if (!friends)
        health->TakeHit({.amount = 80, .point = transform.Position(), .countsForPlayer = false, .by = shooter.by});
    return Search::Ends;
}

CollisionScanner::Search CollisionScanner::HurtPlayer(Collider& struck) {
    auto* part = shooter.kind == Shooter::Kind::None ? nullptr : struck.GetComponent<TarnwickOnline::bl_HitBox>();
    if (!part || !part->hitBoxManager) return Search::GoesOn;  // dead players protect nobody
    disabled = true;
    const Hit hit{.amount = shooter.hasShells ? 100.0f : 10.0f,
                  .gun = TarnwickOnline::GunId::OfVehicle,
                  .point = transform.Position(),
                  .cause = TarnwickOnline::DamageCause::Player,
                  .from = Realtime().Me().Nickname(),
                  .by = shooter.by};
    if (hit.CountsHere(part->gameObject)) part->ReceiveDamage(hit.ForRoom());
    return Search::Ends;
}

CollisionScanner::Search CollisionScanner::HurtVehicle(Collider& struck) {
    Hittable* hittable = Hittable::Above(struck, Hittable::Kind::Vehicle);
    const auto* vehicle = dynamic_cast<const Component*>(hittable);
    if (!vehicle || shooter.by == vehicle) return Search::GoesOn;
    const bool isTank = dynamic_cast<const TarnwickOnline::Car_Vehicle*>(vehicle);
    if (shooter.kind == Shooter::Kind::None || (shooter.kind == Shooter::Kind::Tank) != isTank) return Search::GoesOn;
    if (isTank) disabled = true;
    hittable->TakeHit({.amount = shooter.hasShells ? 100.0f : 6.0f, .point = transform.Position(), .by = shooter.by});
    return Search::Ends;
}

}  // namespace game::DraxumCOnline::Orvennic
