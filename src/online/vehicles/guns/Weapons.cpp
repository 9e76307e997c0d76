#include "online/vehicles/guns/Weapons.h"

#include <algorithm>

#include "engine/input/Input.h"

namespace game::DraxumCOnline::Orvennic {

void Weapons::Wake() {
    if (!weaponsTargetSelector)
        weaponsTargetSelector = Ref<TargetSelector>(GetComponentInChildren<TargetSelector>(true));
    if (weaponsTargetSelector) weaponsTargetSelector->onSelectedTargetChanged.Add(*this, &Weapons::PassTarget);
}

void Weapons::PassTarget() {
    for (const Ref<MissileWeapon>& weapon : missileWeapons)
        if (weapon && weapon->targetLocker) weapon->targetLocker->SetTarget(weaponsTargetSelector->SelectedTarget());
}

template <class T> static void Keep(std::vector<Ref<T>>& list, T* part, bool mounted) {
    if (!part) return;
    const auto place = std::ranges::find(list, part);
    if (mounted && place == list.end()) list.emplace_back(part);
    if (!mounted && place != list.end()) list.erase(place);
}

void Weapons::OnModuleMounted(Module& module) {
    Keep(gunWeapons, module.GetComponentInChildren<GunWeapon>(true), true);
    Keep(missileWeapons, module.GetComponentInChildren<MissileWeapon>(true), true);
    Keep(turrets, module.GetComponentInChildren<Turret>(true), true);
    leadTargetPositions.resize(gunWeapons.size());
    if (weaponsTargetSelector) PassTarget();
}

void Weapons::OnModuleUnmounted(Module& module) {
    Keep(gunWeapons, module.GetComponentInChildren<GunWeapon>(true), false);
    Keep(missileWeapons, module.GetComponentInChildren<MissileWeapon>(true), false);
    Keep(turrets, module.GetComponentInChildren<Turret>(true), false);
    leadTargetPositions.resize(gunWeapons.size());
}

Transform* Weapons::Target() const { return weaponsTargetSelector ? weaponsTargetSelector->SelectedTarget() : nullptr; }

Vector3 Weapons::GetAverageLeadTargetPosition(Vector3 position, Vector3 velocity) const {
    if (gunWeapons.empty()) return position;
    Vector3 sum;
    for (const Ref<GunWeapon>& gun : gunWeapons) sum += gun->GetLeadTargetPosition(position, velocity);
    return sum / float(gunWeapons.size());
}

void Weapons::Update() {
    Transform* target = Target();
    for (const Ref<Turret>& turret : turrets) {
        if (!turret) continue;
        turret->turretMode = turretsMode;
        if (turretsMode == TurretMode::Manual && turretTargetTransform && turret->gimbalController)
            turret->gimbalController->TrackPosition(turretTargetTransform->Position(), snapTurretsToTarget);
        if (turretsMode == TurretMode::Auto && target && turret->Target() != target) turret->SetTarget(target);
    }
    if (!target) return;
    for (size_t i = 0; i < gunWeapons.size(); ++i)
        leadTargetPositions[i] =
            gunWeapons[i]->GetLeadTargetPosition(MiddleOf(*target), weaponsTargetSelector->TargetVelocity());
}

// --- The pilot's keys ---

bool PlayerWeaponTargetSelectorInput::Initialize(const GameObject& vehicle) {
    auto* weapons = vehicle.GetComponentInChildren<Weapons>(true);
    weaponTargetSelector = weapons ? weapons->weaponsTargetSelector : Ref<TargetSelector>();
    if (!weaponTargetSelector) return false;
    weapons->PassTarget();  // the launchers still have the target of the last pilot
    return true;
}

void PlayerWeaponTargetSelectorInput::Update() {
    if (!weaponTargetSelector) return;
    const auto& input = Input();
    if (input.Pressed(Key::Period)) weaponTargetSelector->Cycle(true);
    if (input.Pressed(Key::Comma)) weaponTargetSelector->Cycle(false);
    if (input.Pressed(Key::N)) weaponTargetSelector->SelectNearest();
    if (input.Pressed(Key::M)) weaponTargetSelector->SelectFront();
}

}  // namespace game::DraxumCOnline::Orvennic
