#pragma once

#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/base/Component.h"

namespace game {

// Gives a weapon or a model the looks that the player on this device has chosen for it, and follows him when he changes
// them.
class LoadSkinPresetBase : public Component {
public:
    SkinsSelectionConfig::SkinCategoryTypes categoryType = SkinsSelectionConfig::SkinCategoryTypes::Skins;
    // It shows somebody who says himself what he wears: the choice made on this device is nothing to it.
    bool block = false;
    int SkinNumber = 0;  // the skin that was stored or told last

    // The number may come from anywhere: with one that there isn't, the looks stay. The player is the network view of
    // his avatar, 0 for none.
    virtual void SetSkin(int number, int playerId) = 0;
    // The first call ever only makes the file in which the choice is kept.
    void LoadSkin();

    void Wake() override;
    void OnEnable() override;
    void Start() override;

protected:
    bool _loaded = false;  // a skin has been put on

private:
    void OnSkinChanged(SkinsSelectionConfig::SkinCategoryTypes category);
};

}  // namespace game
