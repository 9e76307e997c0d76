#pragma once

#include <optional>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/vehicles/guns/Shooter.h"

namespace game::DraxumCOnline::Orvennic {

// Finds out what a shot has met on its way, and harms it. All devices search, but only the shooter's device reports the
// damage.
//
// A shot that meets something harms the victim nearest to it. The shell of a tank reaches farther, and also harms a
// victim that it only passes closely.
class CollisionScanner : public Component {
public:
    static constexpr float TankImpactDamageRadius = 12, TankDirectHitRadius = 1.5f, ImpactDamageRadius = 7;  // metres

    enum class HitScanIntervalType { FrameInterval, TimeInterval, Manual };

    uint32_t hitMask = QueryLayers;
    HitScanIntervalType hitScanIntervalType = HitScanIntervalType::FrameInterval;
    int hitScanFrameInterval = 1;
    float hitScanTimeInterval = 0;  // seconds
    bool ignoreTriggerColliders = true;
    bool ignoreHierarchyCollision = true;  // the shot passes through the vehicle that fired it
    Event<RaycastHit> onHitDetected;

    void Set(const Shooter& newShooter) { shooter = newShooter; }
    void DoHitScan();
    void HurtAround(Vector3 impact);  // for a shot that explodes there without having struck anything
    void SetHitScanDisabled() { disabled = true; }
    void SetHitScanEnabled() { disabled = false; }

    void OnEnable() override;
    void LateUpdate() override;

private:
    // Whether the search for a victim goes on.
    enum class Search { GoesOn, Ends };

    std::vector<Collider*> GetDamageScanColliders(const std::optional<Vector3>& impact, Vector3 from) const;
    void HurtOne(const std::vector<Collider*>& touched, Vector3 impact);
    Search Hurt(Collider& struck);
    Search HurtActor(Collider& struck);
    Search HurtPlayer(Collider& struck);
    Search HurtVehicle(Collider& struck);

    Shooter shooter;
    Vector3 lastPosition;
    int frameCountSinceLastScan = 1;
    double lastHitScanTime = 0;  // game time
    bool disabled = false;
};

}  // namespace game::DraxumCOnline::Orvennic
