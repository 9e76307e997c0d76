#pragma once

#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/base/Component.h"

namespace game {

// Gives a weapon or a model the skin that this device's player has chosen for it, and changes it when he chooses
// another one.
class LoadSkinPresetBase : public Component {
public:
    SkinsSelectionConfig::SkinCategoryTypes categoryType = SkinsSelectionConfig::SkinCategoryTypes::Skins;
    // True: the model belongs to another player, whose device tells the skin; the choice on this device has no effect.
    bool block = false;
    int SkinNumber = 0;  // the skin that was last stored or given

    // Puts a skin on. `number` may come from another device: if there is no such skin, nothing changes. `playerId` is
    // the network view of the player's avatar, or 0.
    virtual void SetSkin(int number, int playerId) = 0;
    // Puts on the skin that the player has chosen. If the file with his choices doesn't exist yet, it only makes that
    // file.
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
