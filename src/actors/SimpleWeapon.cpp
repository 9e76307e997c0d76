#include "actors/SimpleWeapon.h"

#include "engine/audio/AudioSource.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/Pool.h"

namespace game {

MethodTable SimpleWeapon::Methods() {
    return Component::Methods().With(
        {{"FireSync", &SimpleWeapon::FireSync, Caller::OwnerOrHost},
         {"SetDamageForLastProjectile", &SimpleWeapon::SetDamageForLastProjectile, Caller::OwnerOrHost}});
}

void SimpleWeapon::Start() {
    if (!muzzleFlash) muzzleFlash = GetComponentInChildren<MuzzleFlash>();
}

IPoolObject* SimpleWeapon::Fire(Vector3 target) { return Fire(target, nullptr); }

IPoolObject* SimpleWeapon::Fire(Vector3 target, const int* damage) {
    GameObject& shot = pool->GetFromPool();
    Transform& place = shot.GetTransform();
    place.SetParent(nullptr);
    place.SetLocalScale(Vector3::One);
    place.SetPosition(transform.Position());
    place.LookAt(target);
    if (muzzleFlash) {
        muzzleFlash->gameObject.SetActive(true);
        muzzleFlash->Emit();
    }
    auto* projectile = shot.GetComponent<IPoolObject>();
    if (damage && projectile) projectile->SetDamage(float(*damage), nullptr);
    shot.SetActive(true);
    if (fireSound) fireSound->PlayOneShot(fireSound->clip);
    return projectile;
}

void SimpleWeapon::FireSync(Vector3 target, int id) {
    if (id == _id) lastProjectile = Fire(target);
}

void SimpleWeapon::FireAndSetDamage(Vector3 target, int damage) { lastProjectile = Fire(target, &damage); }

void SimpleWeapon::SetDamageForLastProjectile(int damage) {
    if (lastProjectile && damage >= 0) lastProjectile->SetDamage(float(damage), nullptr);
}

}  // namespace game
