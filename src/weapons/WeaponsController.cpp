#include "weapons/WeaponsController.h"

#include <algorithm>

#include "actors/SimpleWeapon.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Clock.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"

namespace game {

MethodTable WeaponsController::Methods() {
    return Component::Methods().With({{"PlayFireFeedback", &WeaponsController::PlayFireFeedback, Caller::OwnerOrHost}});
}

void WeaponsController::Update() {
    if (!waitFire) {
        t = 0;
        return;
    }
    t += Time().Delta();
    const float pause = !weapons.empty() && weapons.front() ? weapons.front()->ratio : t;
    if (t < pause) return;
    waitFire = false;
    // Keeps the time beyond the pause, so that continuous fire has the right rate.
    t = std::min(t - pause, Time().Delta());
}

int WeaponsController::GetNextWeaponIndex() const { return weapons.empty() ? -1 : fires % int(weapons.size()); }

RaycastHit WeaponsController::FindInSight(const Ray& sight, uint32_t layers, float from, const Transform* own) {
    for (const RaycastHit& hit : Physics().RaycastAll(sight, INFINITY, layers, Triggers::Ignore))
        if (hit.distance >= from && !(own && hit.collider->transform.IsChildOf(*own))) return hit;
    return {};
}

bool WeaponsController::TryGetFireTarget(const Camera* camera, const Transform* crosshair, const Transform* restricted,
                                         int weapon, Vector3& target) const {
    target = {};
    if (!camera || !crosshair || weapon < 0 || weapon >= int(weapons.size())) return false;
    const SimpleWeapon* gun = weapons[weapon].Get();
    if (!gun || !gun->firePoint) return false;
    target = gun->firePoint->Position() + gun->firePoint->Forward() * 10;
    const Ray sight = camera->ScreenPointToRay(Vector2(crosshair->Position()));
    RaycastHit hit = FindInSight(sight, Layer::Mask(Layer::Default) | Layer::Bodies);
    // Friends often follow a craft, between it and its camera. Shots at them would go backwards.
    const float guns = Vector3::Dot(gun->firePoint->Position() - sight.origin, sight.direction);
    const RaycastHit player = FindInSight(sight, Layer::Mask(Layer::Local), guns);
    if (player && (!hit || player.distance < hit.distance)) hit = player;
    if (!hit) return true;
    if (restricted && hit.Object().GetTransform().IsChildOf(*restricted)) return false;
    target = hit.point;
    return true;
}

void WeaponsController::Fire(const Camera* camera, const Transform* crosshair, const Transform* restricted) {
    const int index = GetNextWeaponIndex();
    Vector3 target;
    if (!TryGetFireTarget(camera, crosshair, restricted, index, target)) return;
    waitFire = true;
    ++fires;
    if (IsShared(gameObject)) {
        CustomGameplayTools::InvokeActionForAllGameTypes(&SimpleWeapon::FireSync, weapons[index].Get(), {target, index},
                                                         Target::All);
        CustomGameplayTools::InvokeActionForAllGameTypes(&WeaponsController::PlayFireFeedback, this, {}, Target::All);
    } else {
        weapons[index]->Fire(target);
        PlayFireFeedback();
    }
}

void WeaponsController::FireAtTarget(Vector3 target, int weapon) {
    waitFire = true;
    if (weapon < 0 || weapon >= int(weapons.size()) || !weapons[weapon]) return;
    weapons[weapon]->FireSync(target, weapon);
    PlayFireFeedback();
    ++fires;
}

void WeaponsController::PlayFireFeedback() {
    if (fireSound) fireSound->PlayOneShot(fireSound->clip);
}

}  // namespace game
