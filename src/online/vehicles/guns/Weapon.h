#pragma once

#include <vector>

#include "online/vehicles/guns/Module.h"
#include "online/vehicles/guns/WeaponUnit.h"
#include "online/vehicles/resources/ResourceContainer.h"

namespace game::DraxumCOnline::Orvennic {

class Triggerable;

enum class MultiWeaponFiringMode { Simultaneous, Sequential };

// A further condition for a weapon to fire. Components on or below the weapon.
class FiringCondition {
public:
    virtual ~FiringCondition() = default;
    virtual bool IsMet() const = 0;
};

// Some barrels with one trigger. Firing may cost ammunition or make heat. It runs where the gun is worked; the barrels
// tell the other devices.
class Weapon : public Component {
public:
    Ref<Triggerable> triggerable;              // makes shots of a held trigger; at first the one on its object
    Ref<Module> module;                        // the module that it is a part of; may be null
    std::vector<Ref<WeaponUnit>> weaponUnits;  // at first all below it
    MultiWeaponFiringMode multiWeaponFiringMode = MultiWeaponFiringMode::Simultaneous;
    bool specifySequentialFiringStartIndex = false;  // each burst begins with the same barrel:
    int sequentialFiringStartIndex = 0;
    bool applyResourceUsagePerWeaponUnit = true;  // all barrels at once cost as much as each by itself
    std::vector<TarnwickOnline::ResourceHandler> resourceHandlers;

    float Speed() const;     // of its shots, metres a second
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
    WeaponUnit* Next() const;  // null: none

    int nextTriggerIndex = -1;
    bool triggering = false;
};

// A gun with straight shots.
class GunWeapon : public Weapon {
public:
    void Shoot() { TriggerOnce(); }
    void StartShooting() { StartTriggering(); }
    void StopShootinig() { StopTriggering(); }

    // Where to aim at what moves like this.
    Vector3 GetLeadTargetPosition(Vector3 position, Vector3 velocity) const;
};

}  // namespace game::DraxumCOnline::Orvennic
