#pragma once

#include <vector>

#include "online/vehicles/guns/Turret.h"

namespace game::DraxumCOnline::Orvennic {

// All weapons of a vehicle: tells its turrets whom to aim at, and its pilot where to aim.
class Weapons : public ModuleManager {
public:
    Ref<TargetSelector> weaponsTargetSelector;  // if null, the one on or below this object is used
    TurretMode turretsMode = TurretMode::Independent;
    Ref<Transform> turretTargetTransform;  // the turrets aim there in the manual mode
    bool snapTurretsToTarget = false;

    const std::vector<Ref<GunWeapon>>& GunWeapons() const { return gunWeapons; }
    const std::vector<Ref<MissileWeapon>>& MissileWeapons() const { return missileWeapons; }
    const std::vector<Ref<Turret>>& Turrets() const { return turrets; }
    Transform* Target() const;                                                               // null: none is selected
    const std::vector<Vector3>& LeadTargetPositions() const { return leadTargetPositions; }  // one for each gun
    Vector3 GetAverageLeadTargetPosition(Vector3 position, Vector3 velocity) const;
    void PassTarget();  // gives the pilot's target to the missile launchers

    void Wake() override;
    void Update() override;

protected:
    void OnModuleMounted(Module& module) override;
    void OnModuleUnmounted(Module& module) override;

private:
    std::vector<Ref<GunWeapon>> gunWeapons;
    std::vector<Ref<MissileWeapon>> missileWeapons;
    std::vector<Ref<Turret>> turrets;
    std::vector<Vector3> leadTargetPositions;
};

// The keys with which the pilot selects his target. They only work while he flies.
class PlayerWeaponTargetSelectorInput : public Component {
public:
    // Returns whether the vehicle can select targets at all.
    bool Initialize(const GameObject& vehicle);
    void Release() { weaponTargetSelector = {}; }

    void Update() override;

private:
    Ref<TargetSelector> weaponTargetSelector;
};

}  // namespace game::DraxumCOnline::Orvennic
