#pragma once

#include "economy/skins/LoadSkinPresetBase.h"

namespace game {

// The skin of his weapon is a weapon of its own: the one with which the player begins. Belongs on the row of weapons of
// the play screen, or on an avatar.
class LoadWeaponSkin : public LoadSkinPresetBase {
public:
    LoadWeaponSkin() { categoryType = SkinsSelectionConfig::SkinCategoryTypes::Weapon; }

    void SetSkin(int number, int playerId) override;
};

}  // namespace game
