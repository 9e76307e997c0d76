#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "weapons/WeaponType.h"

namespace game {

// A crosshair and the weapons that it belongs to.
struct CrosshairData {
    std::string Name;
    Ref<GameObject> Crosshair;
    std::vector<Ombrevo::Kestrune::WeaponType> WeaponTypes;
};

// The same for rooms, where weapons have other numbers.
struct CrosshairData_Online {
    std::string Name;
    Ref<GameObject> Crosshair;
    std::vector<int> WeaponTypes;
};

// The crosshairs of all weapons. The first entry of each list serves weapons that no entry names.
struct CrosshairConfig {
    std::vector<CrosshairData> crosshairs;
    std::vector<CrosshairData_Online> crosshairsOnline;

    GameObject* GetCrosshairDataForWeapon_Offline(Ombrevo::Kestrune::WeaponType type) const;
    GameObject* GetCrosshairDataForWeapon_Online(int id) const;
};

}  // namespace game
