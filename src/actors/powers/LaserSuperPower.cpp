#include "actors/powers/LaserSuperPower.h"

#include <algorithm>
#include <array>

#include "actors/ActorBeams.h"
#include "actors/CombatActorBase.h"
#include "actors/Moves.h"
#include "core/Authority.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Renderer.h"

namespace game {

void LaserSuperPower::SwitchActive(bool activate, Transform* target) {
    SuperPowerBase::SwitchActive(activate, target);
    if (!activate) return;
    targetActor = target ? target->GetComponentInParent<CombatActorBase>() : nullptr;
    laserTarget = laser.laserStart->Position();
    PlayPose();
    attackingRoutine.Stop();
    attackingRoutine = StartRoutine(Attacking());
}

void LaserSuperPower::OnAttack() {
    SuperPowerBase::OnAttack();
    TurnToTarget();
    Vector3 aim = laserTarget;
    if (targetActor && targetActor->meshRenderer)
        aim = targetActor->meshRenderer->GetBounds().center;
    else if (targetOfPower)
        aim = targetOfPower->Position();
    laserTarget = Vector3::MoveTowards(laserTarget, aim, Time().Delta() * 80);
    // The beam ends at a wall.
    Vector3 wall;
    if (IsBarred(laser.laserStart->Position(), laserTarget, wall)) laserTarget = wall;
}

// Only what is as wide as a person protects from a beam. A lamp post doesn't.
bool LaserSuperPower::IsBarred(Vector3 start, Vector3 end, Vector3& wall) const {
    const Vector3 side = Vector3::Cross(Vector3::Up, end - start).Normalized() * 0.25f;
    return CombatActor && std::ranges::all_of(std::array{side, -side, Vector3()}, [&](Vector3 aside) {
               return CombatActor->IsHittingObstacle(start + aside, end + aside, wall);
           });
}

void LaserSuperPower::Attack() {
    const Vector3 start = laser.laserStart->Position(), way = laserTarget - start;
    BeginDamagePass();
    for (const RaycastHit& hit : Physics().SphereCastAll({start, way.Normalized()}, laserRadius, way.Length(),
                                                         attackLayers, Triggers::Ignore)) {
        // The beams of giants are so thick that they would also reach people right behind the wall.
        Vector3 wall;
        if (!IsBarred(start, hit.collider->GetBounds().center, wall)) MakeDamage(hit.collider->transform);
    }
}

void LaserSuperPower::Update() {
    if (laser.laser) laser.laser->gameObject.SetActive(active);
    if (laser.hitEffect) laser.hitEffect->gameObject.SetActive(active);
    if (!active) return;
    if (DecidesFor(gameObject)) {
        syncedlaserStartPos = laser.laserStart->Position();
        syncedLaserEndPos = laserTarget;
    }
    ActorBeams::Place(laser, syncedLaserEndPos);
}

void LaserSuperPower::Stream(NetworkStream& stream) {
    stream.Sync(syncedlaserStartPos);
    stream.Sync(syncedLaserEndPos);
}

static const MoveMaker oneBeam("LaserSuperPower", [](const MoveSite& site) {
    auto& power = site.AddPower<LaserSuperPower>();
    power.laser = site.Beam(site.PointAt(site.row.at));
    power.laserRadius = 0.3f * site.size;
    for (const auto& effect : power.attackFx) site.AddSound(*effect, site.row.sound);
});

}  // namespace game
