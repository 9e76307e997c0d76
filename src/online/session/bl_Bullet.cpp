#include "online/session/bl_Bullet.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "core/Authority.h"
#include "engine/base/Clock.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/ShotsOfPlayers.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_HitBox.h"
#include "online/session/bl_MathUtility.h"
#include "online/session/bl_ObjectPooling.h"
#include "online/session/bl_RealtimeHelper.h"
#include "vehicles/Horse.h"

namespace game::TarnwickOnline {

namespace {

bool IsMetal(const Collider& struck) {
    const auto* vehicle = dynamic_cast<const Component*>(Hittable::Above(struck, Hittable::Kind::Vehicle));
    return struck.Tag() == "Train" || (vehicle && !dynamic_cast<const Horse*>(vehicle));
}

const char* HoleIn(const Collider& struck) {
    const std::string_view surface = IsMetal(struck) ? "Metal" : std::string_view(struck.Tag());
    constexpr std::pair<const char*, const char*> holes[] = {
        {"Metal", "decalm"}, {"Water", "decalwt"}, {"Wood", "decalw"}, {"Concrete", "decalc"}, {"Dirt", "decals"}};
    for (const auto& [tag, hole] : holes)
        if (surface == tag) return hole;
    return "decal";
}

// The mark moves with the thing that was hit.
void LeaveMark(const char* name, const RaycastHit& hit) {
    const auto pool = bl_ObjectPooling::Instance();
    GameObject* mark = pool ? pool->Instantiate(name, hit.point, Quaternion::LookRotation(hit.normal)) : nullptr;
    if (mark) mark->GetTransform().SetParent(&hit.collider->transform);
}

bool Bleeds(const Collider& struck) {
    return Hittable::Above(struck, Hittable::Kind::Player) || Hittable::Above(struck, Hittable::Kind::Actor);
}

}  // namespace

void bl_Bullet::InitProjectile(const BulletData& data) {
    bulletData = data;
    velocity = transform.Forward() * data.Speed + transform.TransformDirection(data.Inaccuracity);
    gravity = bl_GameData::Instance().realisticBullets ? bl_MathUtility::Gravity() * data.DropFactor : Vector3();
    newPos = oldPos = transform.Position();
    totalTraveledDistance = 0;
    fixedFrame = 0;
    bulletMask = HittableLayers();
    if (Trail) Trail->SetActive(bl_GameData::Instance().BulletTracer);
}

void bl_Bullet::PhysicsStep() {
    const float time = Time().Delta();
    const Vector3 way = velocity * time + gravity * (time * time / 2);
    newPos += way;
    velocity += gravity * time;
    totalTraveledDistance += way.Length();
    if (++fixedFrame % bl_GameData::Instance().BulletHitDetectionStep == 0) {
        if (const RaycastHit hit = FirstHit()) {
            transform.SetPosition(hit.point);
            return OnHit(hit);
        }
        oldPos = newPos;
    }
    transform.SetPosition(newPos);
    const bool spent = bulletData.Range > 0 && totalTraveledDistance > bulletData.Range;
    if (spent) Disable();
}

// Returns the first thing in the bullet's way, but never the shooter. If that is the outline of a player, the body part
// behind it counts, if there is one on the way.
RaycastHit bl_Bullet::FirstHit() const {
    const Vector3 way = newPos - oldPos;
    const NetworkView* shooter = bl_RealtimeHelper::FindPlayerView(bulletData.ActorViewID);
    constexpr float depth = 1;  // metres from an outline to what lies behind it
    RaycastHit first;
    for (const RaycastHit& hit :
         Physics().RaycastAll({oldPos, way.Normalized()}, way.Length() + depth, bulletMask, Triggers::Ignore)) {
        if (shooter && hit.collider->transform.IsChildOf(shooter->transform)) continue;
        if (!first) {
            if (hit.distance > way.Length()) break;
            first = hit;
        } else if (hit.collider->GetComponent<bl_HitBox>() &&
                   hit.collider->transform.IsChildOf(first.collider->transform)) {
            return hit;
        }
    }
    return first;
}

void bl_Bullet::Disable() { GetComponent<bl_PoolObjectDeactivator>()->Disable(); }

void bl_Bullet::OnHit(const RaycastHit& hit) {
    if (Bleeds(*hit.collider)) {
        if (bl_GameData::Instance().ShowBlood) LeaveMark("blood", hit);
    } else if (bl_GameData::Instance().bulletDecals) {
        LeaveMark(HoleIn(*hit.collider), hit);
    }
    Push(hit);
    if (!bulletData.isNetwork) Strike(hit);
    Disable();
}

// The push is done by the device that moves the thing, no matter who shot.
void bl_Bullet::Push(const RaycastHit& struck) const {
    if (Body* body = struck.body.Get(); body && !body->IsKinematic() && DecidesFor(body->gameObject)) {
        constexpr float fastest = 2;  // metres a second: a light thing is not shot across the map
        const float push = std::min(bulletData.ImpactForce, body->Mass() * fastest);
        body->AddForceAt(velocity.Normalized() * push, struck.point, ForceMode::Impulse);
    }
}

void bl_Bullet::Strike(const RaycastHit& struck) const {
    using Kind = Hittable::Kind;
    constexpr float ofVehicle = 5;  // hit points that a vehicle loses, whatever the gun
    for (Hittable* thing : Hittable::Above(*struck.collider)) {
        const Kind kind = thing->HitKind();
        Hit hit = HitOf(bulletData, kind == Kind::Vehicle ? ofVehicle : bulletData.Damage, struck.point);
        hit.flinch = true;
        const auto* part = kind == Kind::Player ? struck.collider->GetComponent<bl_HitBox>() : nullptr;
        if (part) {
            hit.amount *= part->DamageMultiplier;
            hit.headShot = part->Bone == bl_HitBox::BodyPart::Head;
        }
        if (kind == Kind::Actor)
            HurtActor(*thing, hit);
        else
            thing->TakeHit(hit);
    }
}

}  // namespace game::TarnwickOnline
