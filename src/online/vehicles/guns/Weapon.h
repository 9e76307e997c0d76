#pragma once

#include <vector>

#include "online/vehicles/guns/Module.h"
#include "online/vehicles/guns/WeaponUnit.h"
#include "online/vehicles/resources/ResourceContainer.h"

namespace game::DraxumCOnline::Orvennic {

class Triggerable;

enum class MultiWeaponFiringMode { Simultaneous, Sequential };

// A further condition for a weapon to fire. Add it as a component on or below the weapon.
class FiringCondition {
public:
    virtual ~FiringCondition() = default;
    virtual bool IsMet() const = 0;
};

// A weapon: some barrels with one trigger. Firing may cost ammunition or produce heat. It runs on the device that works
// the gun, and the barrels tell the others.
class Weapon : public Component {
public:
    Ref<Triggerable> triggerable;  // turns a held trigger into shots; if null, the one on this object is used
    Ref<Module> module;            // the module to which the weapon belongs; may be null
    std::vector<Ref<WeaponUnit>> weaponUnits;  // the barrels; if empty, all below this object are used
    MultiWeaponFiringMode multiWeaponFiringMode = MultiWeaponFiringMode::Simultaneous;
    bool specifySequentialFiringStartIndex = false;  // each burst begins with this barrel:
    int sequentialFiringStartIndex = 0;
    bool applyResourceUsagePerWeaponUnit = true;  // a shot of all barrels costs one use for each barrel
    std::vector<TarnwickOnline::ResourceHandler> resourceHandlers;

    float Speed() const;     // speed of the shots, metres a second
    float Range() const;     // metres
    float FireRate() const;  // shots a second
    void Aim(Vector3 point);
    void ClearAim();

    virtual void TriggerOnce();
    virtual void StartTriggering();
    virtual void StopTriggering();
    bool CanTriggerWeapon() const;
    bool IsTriggering() const { return triggering; }

    void Wake() override;
    void Start() override;
    void Update() override;
    void OnDisable() override;

private:
    int Uses() const;
    void IterateWeaponUnits();
    WeaponUnit* Next() const;  // null if there are no barrels

    int nextTriggerIndex = -1;
    bool triggering = false;
};

// A weapon with straight shots.
class GunWeapon : public Weapon {
public:
    void Shoot() { TriggerOnce(); }
    void StartShooting() { StartTriggering(); }
    void StopShootinig() { StopTriggering(); }

    // Returns the point to aim at to hit a target with this position and velocity.
    Vector3 GetLeadTargetPosition(Vector3 position, Vector3 velocity) const;
};

}  // namespace game::DraxumCOnline::Orvennic
