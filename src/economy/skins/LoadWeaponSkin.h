#pragma once

#include "economy/skins/LoadSkinPresetBase.h"

namespace game {

// Sets the weapon that the player begins with: each skin of the category Weapon is a weapon of its own. Belongs on the
// weapon bar of the play screen, or on an avatar.
class LoadWeaponSkin : public LoadSkinPresetBase {
public:
    LoadWeaponSkin() { categoryType = SkinsSelectionConfig::SkinCategoryTypes::Weapon; }

    void SetSkin(int number, int playerId) override;
};

}  // namespace game
