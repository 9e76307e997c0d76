#include "online/vehicles/guns/HitScanWeaponUnit.h"

#include <cmath>

#include "online/vehicles/guns/Reused.h"

namespace game::DraxumCOnline::Orvennic {

float HitScanWeaponUnit::Speed() const { return INFINITY; }

void HitScanWeaponUnit::Aim(Vector3 point) { Muzzle().LookAt(point, transform.Up()); }

void HitScanWeaponUnit::ClearAim() {
    if (spawnPoint) spawnPoint->SetLocalRotation(Quaternion::Identity);
}

void HitScanWeaponUnit::HitScan() {
    const Ray ray{Muzzle().Position(), Muzzle().Forward()};
    const Triggers triggers = ignoreTriggerColliders ? Triggers::Ignore : Triggers::Include;
    for (const RaycastHit& hit : Physics().RaycastAll(ray, range, hitMask, triggers)) {
        if (hit.body && ignoreHierarchyCollision && hit.body == shooter.body) continue;
        OnHit(hit);
        return onHitScan();
    }
    onHitScan();
    OnNoHit();
}

void HitScanWeaponUnit::OnHit(const RaycastHit& hit) {
    for (const Ref<GameObject>& original : hitPointSpawnObjects) {
        GameObject& seen = TakeReused(*original);
        seen.GetTransform().SetPose(hit.point, {});
        seen.SetActive(true);
    }
    onHit(hit);
}

}  // namespace game::DraxumCOnline::Orvennic
