#include "economy/skins/LoadWeaponSkin.h"

#include "core/ModeRules.h"
#include "online/session/bl_GunManager.h"
#include "player/ChangeWeaponPanel.h"

namespace game {

void LoadWeaponSkin::SetSkin(int number, int) {
    const auto* skin = SkinsSelectionConfig::Find(categoryType, number);
    if (!skin) return;
    _loaded = true;
    if (auto* panel = GetComponent<ChangeWeaponPanel>()) {
        panel->defaultWeaponForStart = skin->weapon;
        if (!ModeRules::Current().IsBareHanded()) panel->SetDefaultWeaponType(skin->weapon);
    } else if (auto* guns = GetComponentInChildren<TarnwickOnline::bl_GunManager>(true)) {
        guns->SetDefaultWeapon(skin->weapon);
    }
}

}  // namespace game
