#include "actors/powers/LaserSuperPower.h"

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
#include "world/MapBarrier.h"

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

// Returns the first wall on the way if it protects from a beam. It has to be as wide as a person: a lamp post isn't.
static RaycastHit FindShelter(Vector3 start, Vector3 end) {
    const Vector3 side = Vector3::Cross(Vector3::Up, end - start).Normalized() * 0.25f;
    const bool isWide = FindWall(start + side, end + side) && FindWall(start - side, end - side);
    return isWide ? FindWall(start, end) : RaycastHit();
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
    if (const RaycastHit shelter = FindShelter(laser.laserStart->Position(), laserTarget)) laserTarget = shelter.point;
}

void LaserSuperPower::Attack() {
    const Vector3 start = laser.laserStart->Position(), way = laserTarget - start;
    BeginDamagePass();
    for (const RaycastHit& hit : Physics().SphereCastAll({start, way.Normalized()}, laserRadius, way.Length(),
                                                         attackLayers, Triggers::Ignore)) {
        // The beams of giants are so thick that they would also reach people right behind the wall.
        if (!FindShelter(start, hit.collider->GetBounds().center)) MakeDamage(hit.collider->transform);
    }
}

// The beam grows out of its start, also on devices that haven't received its end yet.
void LaserSuperPower::ShowSwitched(bool on) {
    if (on) syncedLaserEndPos = laser.laserStart->Position();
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
