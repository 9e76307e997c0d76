#include "online/vehicles/guns/Weapon.h"

#include <algorithm>
#include <cmath>

#include "online/vehicles/guns/Targets.h"
#include "online/vehicles/guns/Triggerable.h"

namespace game::DraxumCOnline::Orvennic {

void Weapon::Wake() {
    if (!triggerable) triggerable = Ref<Triggerable>(GetComponent<Triggerable>());
    if (!module) module = Ref<Module>(GetComponentInParent<Module>(true));
    if (weaponUnits.empty())
        for (WeaponUnit* unit : GetComponentsInChildren<WeaponUnit>(true)) weaponUnits.emplace_back(unit);
    if (!triggerable) return;
    triggerable->onStartTriggering.Add(*this, [this] { StartTriggering(); });
    triggerable->onStopTriggering.Add(*this, [this] { StopTriggering(); });
    triggerable->onAction.Add(*this, [this] { TriggerOnce(); });
}

void Weapon::Start() { nextTriggerIndex = weaponUnits.empty() ? -1 : 0; }

// --- Its shots ---

float Weapon::Speed() const { return weaponUnits.empty() ? 0 : weaponUnits.front()->Speed(); }
float Weapon::Range() const { return weaponUnits.empty() ? 0 : weaponUnits.front()->Range(); }

float Weapon::FireRate() const {
    const bool automatic = triggerable && triggerable->triggerMode == Triggerable::TriggerMode::Automatic;
    return automatic ? 1 / triggerable->actionInterval : 1;
}

void Weapon::Aim(Vector3 point) {
    for (const Ref<WeaponUnit>& unit : weaponUnits) unit->Aim(point);
}

void Weapon::ClearAim() {
    for (const Ref<WeaponUnit>& unit : weaponUnits) unit->ClearAim();
}

// --- Firing ---

WeaponUnit* Weapon::Next() const {
    return nextTriggerIndex >= 0 && nextTriggerIndex < int(weaponUnits.size())
               ? weaponUnits[size_t(nextTriggerIndex)].Get()
               : nullptr;
}

int Weapon::Uses() const {
    const bool each = multiWeaponFiringMode == MultiWeaponFiringMode::Simultaneous && applyResourceUsagePerWeaponUnit;
    return each ? int(weaponUnits.size()) : 1;
}

bool Weapon::CanTriggerWeapon() const {
    if (module && !module->IsActivated()) return false;
    for (const FiringCondition* condition : GetComponentsInChildren<FiringCondition>(true))
        if (!condition->IsMet()) return false;
    if (multiWeaponFiringMode == MultiWeaponFiringMode::Sequential) {
        if (const WeaponUnit* next = Next(); next && !next->CanTrigger()) return false;
    } else if (!std::ranges::all_of(weaponUnits, [](const auto& unit) { return unit->CanTrigger(); })) {
        return false;
    }
    return std::ranges::all_of(resourceHandlers, [uses = Uses()](const auto& cost) { return cost.Ready(uses); });
}

void Weapon::IterateWeaponUnits() {
    if (!weaponUnits.empty()) nextTriggerIndex = (nextTriggerIndex + 1) % int(weaponUnits.size());
}

void Weapon::TriggerOnce() {
    if (!CanTriggerWeapon()) return;
    if (multiWeaponFiringMode == MultiWeaponFiringMode::Sequential) {
        if (WeaponUnit* next = Next()) next->TriggerOnce();
        IterateWeaponUnits();
    } else {
        for (const Ref<WeaponUnit>& unit : weaponUnits) unit->TriggerOnce();
    }
    for (const auto& cost : resourceHandlers)
        if (!cost.perSecond) cost.Implement(Uses());
}

void Weapon::StartTriggering() {
    if (!CanTriggerWeapon()) return;
    if (multiWeaponFiringMode == MultiWeaponFiringMode::Sequential) {
        if (WeaponUnit* next = Next()) next->StartTriggering();
        if (triggerable && triggerable->triggerMode == Triggerable::TriggerMode::OnOff) IterateWeaponUnits();
    } else {
        for (const Ref<WeaponUnit>& unit : weaponUnits) unit->StartTriggering();
    }
    triggering = true;
}

void Weapon::StopTriggering() {
    for (const Ref<WeaponUnit>& unit : weaponUnits)
        if (unit) unit->StopTriggering();
    if (specifySequentialFiringStartIndex && !weaponUnits.empty()) nextTriggerIndex = sequentialFiringStartIndex;
    triggering = false;
}

void Weapon::Update() {
    if (!triggering) return;
    if (!CanTriggerWeapon()) return StopTriggering();
    for (const auto& cost : resourceHandlers)
        if (cost.perSecond) cost.Implement(Uses());
}

void Weapon::OnDisable() {
    if (triggering) StopTriggering();
}

Vector3 GunWeapon::GetLeadTargetPosition(Vector3 position, Vector3 velocity) const {
    if (Vector3::Distance(transform.Position(), position) > Range() || std::isinf(Speed())) return position;
    return GetInterceptPoint(transform.Position(), Speed(), position, velocity);
}

}  // namespace game::DraxumCOnline::Orvennic
