#pragma once

#include <vector>

#include "engine/base/Event.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/vehicles/guns/Shooter.h"
#include "online/vehicles/guns/WeaponUnit.h"

namespace game::DraxumCOnline::Orvennic {

// A barrel that hits at once what lies in front of it. It never fires by itself: the classes derived from it decide
// when.
class HitScanWeaponUnit : public WeaponUnit {
public:
    Ref<Transform> spawnPoint;                          // null: this object
    float range = 1000;                                 // metres
    std::vector<Ref<GameObject>> hitPointSpawnObjects;  // templates that appear where the barrel hits
    uint32_t hitMask = QueryLayers;
    bool ignoreTriggerColliders = true, ignoreHierarchyCollision = true;
    Event<> onHitScan, onNoHit;
    Event<RaycastHit> onHit;

    void HitScan();

    float Speed() const override;  // infinite
    float Range() const override { return range; }
    void Aim(Vector3 point) override;
    void ClearAim() override;

    void Start() override { shooter = Shooter::Of(*this); }

protected:
    virtual void OnHit(const RaycastHit& hit);
    virtual void OnNoHit() { onNoHit(); }
    Transform& Muzzle() const { return spawnPoint ? *spawnPoint : transform; }

    Shooter shooter;
};

}  // namespace game::DraxumCOnline::Orvennic
