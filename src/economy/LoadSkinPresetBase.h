#pragma once

#include "economy/SkinsSelectionConfig.h"
#include "engine/base/Component.h"

namespace game {

// Gives a weapon or model the looks that the player has chosen for it.
class LoadSkinPresetBase : public Component {
public:
    SkinsSelectionConfig::SkinCategoryTypes categoryType = SkinsSelectionConfig::SkinCategoryTypes::Skins;

    // The player is the network view of his avatar, 0 for none.
    virtual void SetSkin(int number, int playerId) = 0;
    void LoadSkin() {  // the chosen one, or the first
        const auto saved = SavedSkinsPreset::LoadAll();
        if (saved) SetSkin(SavedSkinsPreset::Find(*saved, categoryType).value_or(0), 0);
    }
};

}  // namespace game
