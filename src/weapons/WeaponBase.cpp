#include "weapons/WeaponBase.h"

#include <algorithm>

#include "actors/CombatActorHealth.h"
#include "actors/kinds/Enemy.h"
#include "engine/anim/Animator.h"
#include "engine/base/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"

namespace game {

void WeaponBase::Start() {
    currentMagazineCount = maxAmmoCount;
    anim = GetComponent<Animator>();
    if (const Camera* camera = Camera::Main()) mainCameraTransform = camera->transform;
    OnShooded->Raise();
}

void WeaponBase::Shoot() {
    if (Time().Now() < nextFireTime || currentMagazineCount <= 0) return;
    if (anim) anim->Play("shot");
    --currentMagazineCount;
    ShootAction();
    OnShooded->Raise();
    nextFireTime = Time().Now() + timeBetweenShoot;
    if (currentMagazineCount == 0 && currentAmmoCount >= maxAmmoCount) Reloading();
}

void WeaponBase::ShootAction() {
    if (!mainCameraTransform) return;
    const auto hit = Physics().Raycast({mainCameraTransform->Position(), mainCameraTransform->Forward()}, 200);
    const auto* enemy = hit ? hit.collider->GetComponentInParent<Enemy>() : nullptr;
    if (enemy && enemy->health) enemy->health->TakeHit({.amount = float(damage), .by = *this});
}

void WeaponBase::Reloading() {
    const int rounds = std::min(currentAmmoCount, maxAmmoCount - currentMagazineCount);
    currentMagazineCount += rounds;
    currentAmmoCount -= rounds;
}

}  // namespace game
