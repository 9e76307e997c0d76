#include "online/vehicles/guns/ProjectileWeaponUnit.h"

#include <cmath>

#include "engine/audio/AudioSource.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "online/vehicles/guns/Projectile.h"
#include "online/vehicles/guns/Reused.h"

namespace game::DraxumCOnline::Orvennic {

MethodTable ProjectileWeaponUnit::Methods() {
    return WeaponUnit::Methods().With({{"FireOnClients", &ProjectileWeaponUnit::FireOnClients, Caller::Anybody}});
}

float ProjectileWeaponUnit::Speed() const {
    const auto* shot = projectilePrefab ? projectilePrefab->GetComponent<Projectile>() : nullptr;
    return shot ? shot->Speed() : 0;
}

float ProjectileWeaponUnit::Range() const {
    const auto* shot = projectilePrefab ? projectilePrefab->GetComponent<Projectile>() : nullptr;
    return shot ? shot->Range() : 0;
}

void ProjectileWeaponUnit::Aim(Vector3 point) { Muzzle().LookAt(point, transform.Up()); }

void ProjectileWeaponUnit::ClearAim() {
    if (spawnPoint) spawnPoint->SetLocalRotation(Quaternion::Identity);
}

void ProjectileWeaponUnit::Fire() {
    const NetworkView* vehicle = shooter.by ? ViewOf(shooter.by->gameObject) : nullptr;
    const int owner = shooter.kind != Shooter::Kind::None && vehicle ? vehicle->Id() : -1;
    if (NetworkView* view = GetComponent<NetworkView>())
        view->Call(&ProjectileWeaponUnit::FireOnClients, Target::All, Muzzle().Position(), Muzzle().Rotation(),
                   Realtime().ServerTime(), owner);
    else
        FireOnClients(Muzzle().Position(), Muzzle().Rotation(), Realtime().ServerTime(), owner, {});
}

// Ignores the id in the arguments, as every device knows which vehicle the gun belongs to.
void ProjectileWeaponUnit::FireOnClients(Vector3 position, Quaternion rotation, double shotTime, int,
                                         const CallInfo& info) {
    const auto isFinite = [](auto... numbers) { return (std::isfinite(numbers) && ...); };
    const bool sound =
        isFinite(position.x, position.y, position.z, rotation.x, rotation.y, rotation.z, rotation.w, shotTime);
    if (!projectilePrefab || !sound || !MayWork(*this, info)) return;
    constexpr double longestWay = 1;  // seconds; an older shot would sweep the whole map at once
    const double ago = std::clamp(Realtime().ServerTime() - shotTime, 0.0, longestWay);

    GameObject& object = TakeReused(*projectilePrefab);
    object.GetTransform().SetPose(position, rotation.Normalized());
    object.SetActive(true);
    auto* shot = object.GetComponent<Projectile>();
    if (!shot) return;
    if (addLauncherVelocityToProjectile) shot->AddVelocity(shooter.Velocity());
    shot->Set(shooter, position, rotation.Normalized(), float(ago));
    if (shotSound) shotSound->PlayOneShot(shotSound->clip);
    onProjectileLaunched(*shot);
}

}  // namespace game::DraxumCOnline::Orvennic
