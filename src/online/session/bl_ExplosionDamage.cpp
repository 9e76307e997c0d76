#include "online/session/bl_ExplosionDamage.h"

#include <algorithm>

#include "actors/CombatActorHealth.h"
#include "core/Authority.h"
#include "core/ModeRules.h"
#include "engine/base/Log.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/NetPlayer.h"
#include "online/session/ShotsOfPlayers.h"
#include "online/session/bl_CameraShakerBase.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_PlayerReferences.h"
#include "online/session/bl_RealtimeHelper.h"

namespace game::TarnwickOnline {

void bl_ExplosionDamage::InitExplosion(const BulletData& bulletData, const ZarvekPlayer*) {
    cachedData = bulletData;
    isPlayers = true;
    if (bulletData.Damage > 0) explosionDamage = bulletData.Damage;
    Explode();
}

void bl_ExplosionDamage::Start() {
    if (explosionType == ExplosionType::Level) {
        cachedData.Position = transform.Position();
        cachedData.isNetwork = !DecidesForRoom();
        Explode();
    } else if (!isPlayers) {
        Log::Warning("Explosion has not been initialized.");
    }
}

void bl_ExplosionDamage::Explode() {
    if (const auto* own = bl_PlayerReferences::LocalPlayer())
        if (own->cameraShaker && Vector3::Distance(own->transform.Position(), transform.Position()) <= explosionRadius)
            own->cameraShaker->SetShake(shakerPresent, "explosion");
    const bool harmless = explosionType == ExplosionType::Shake && !bl_GameData::Instance().ArriveKitsCauseDamage;
    if (harmless) return;
    wave = {};
    wave.center = transform.Position();
    wave.radius = explosionRadius;
    wave.force = explosionForce;
    ThrowLooseThings();
    if (cachedData.isNetwork) return ThrowActors();
    if (isPlayers) wave.by = Shooter();
    HurtPlayers();
    HurtOthers();
}

int bl_ExplosionDamage::CalculatePlayerDamage(float damage, float radius, float distance) {
    if (radius <= 0 || distance >= radius) return 0;
    return int(damage * (radius - distance) / radius);
}

bool bl_ExplosionDamage::Spares(const GameObject& player) const {
    if (!isPlayers) return false;
    const NetPlayer* own = NetPlayer::Instance();
    if (own && &player == &own->gameObject) return !bl_GameData::Instance().SelfGrenadeDamage;
    const auto* other = player.GetComponent<NetPlayer>();
    const bool inTeams = ModeRules::Current().FightsInTeams() || !bl_RealtimeHelper::isOneTeamMode();
    return inTeams && other && other->Team == TeamOfShooter();
}

bool bl_ExplosionDamage::Reaches(const Component& player) const {
    for (const float height : {1.6f, 1.15f}) {
        const Vector3 way = player.transform.Position() + Vector3::Up * height - transform.Position();
        const RaycastHit hit =
            Physics().Raycast({transform.Position(), way.Normalized()}, way.Length(), QueryLayers, Triggers::Ignore);
        if (!hit || hit.collider->transform.IsChildOf(player.transform)) return true;
    }
    return false;
}

void bl_ExplosionDamage::HurtPlayers() {
    for (NetPlayer* player : FindComponents<NetPlayer>()) {
        const float distance = Vector3::Distance(player->transform.Position(), transform.Position());
        const int damage = CalculatePlayerDamage(explosionDamage, explosionRadius, distance);
        if (damage <= 0 || Spares(player->gameObject) || !Reaches(*player)) continue;
        Hit hit = HitOf(cachedData, float(damage), player->transform.Position());
        hit.origin = transform.Position();
        hit.cause = DamageCause::Explosion;
        if (!isPlayers) {
            hit.by = {};
            hit.from.clear();
        }
        player->TakeHit(hit);
    }
}

void bl_ExplosionDamage::HurtOthers() {
    using Kind = Hittable::Kind;
    constexpr float ofVehicle = 20;  // hit points
    std::vector<Hittable*> actors;   // actors that were hurt already, as each has several limbs
    for (const Collider* reached :
         Physics().OverlapSphere(transform.Position(), explosionRadius, HittableLayers(), Triggers::Ignore)) {
        for (Hittable* thing : Hittable::Above(*reached)) {
            const Kind kind = thing->HitKind();
            if (kind == Kind::Player) continue;
            float damage = kind == Kind::Vehicle ? ofVehicle : explosionDamage;
            if (const auto* health = dynamic_cast<const CombatActorHealth*>(thing))
                damage = health->maxHP > 150 ? 0.35f * health->maxHP : 60;
            const Hit hit = HitOf(cachedData, damage, reached->transform.Position());
            if (!isPlayers || kind != Kind::Actor) {
                wave.Strike(*thing, hit);
            } else if (!std::ranges::count(actors, thing)) {
                actors.push_back(thing);
                HurtActor(*thing, hit, &wave);
            }
        }
    }
}

// On the devices that do no damage, throws the actors that they control.
void bl_ExplosionDamage::ThrowActors() {
    if (isPlayers) wave.by = Ref<Component>(bl_RealtimeHelper::FindPlayerView(cachedData.ActorViewID));
    if (ModeRules::Current().FightsInTeams() || (isPlayers && !wave.by)) return;
    for (const Collider* reached :
         Physics().OverlapSphere(transform.Position(), explosionRadius, HittableLayers(), Triggers::Ignore))
        if (Hittable* actor = Hittable::Above(*reached, Hittable::Kind::Actor);
            actor && DecidesFor(reached->gameObject))
            wave.Strike(*actor, {});
}

void bl_ExplosionDamage::ThrowLooseThings() {
    for (const Collider* reached :
         Physics().OverlapSphere(transform.Position(), explosionRadius, HittableLayers(), Triggers::Ignore)) {
        Body* loose = Hittable::Above(*reached).empty() ? reached->GetBody() : nullptr;
        if (loose && !loose->IsKinematic() && DecidesFor(loose->gameObject)) wave.Throw(*loose);
    }
}

}  // namespace game::TarnwickOnline
