#pragma once

#include "economy/skins/LoadSkinPresetBase.h"

namespace game {

// Gives what the player holds the colours of a skin, and what stands out of it. In a gravity gun it also colours the
// beam; while that is red only the first skin counts.
class SetSkinMaterial : public LoadSkinPresetBase {
public:
    std::string model;  // the model of the object, below assets/models/weapons

    void SetSkin(int number, int playerId) override;

    // For an object with this model. In the hands of players in a room it is told what it wears.
    static SetSkinMaterial& AddTo(GameObject& weapon, SkinsSelectionConfig::SkinCategoryTypes category, bool told);

private:
    void Dress(const SkinsSelectionConfig::Skin& skin);

    int worn = -1;
    Ref<GameObject> decor;
};

}  // namespace game
