#pragma once

#include "economy/skins/LoadSkinPresetBase.h"

namespace game {

// Gives a held gravity gun or crowbar the colours and the decoration of a skin. For a gravity gun it also colours the
// beam; a gun that is red takes only the first skin.
class SetSkinMaterial : public LoadSkinPresetBase {
public:
    std::string model;  // name of the object's model in assets/models/weapons

    void SetSkin(int number, int playerId) override;

    // `told` is true for the weapons of other players in a room, whose devices tell the skin.
    static SetSkinMaterial& AddTo(GameObject& weapon, SkinsSelectionConfig::SkinCategoryTypes category, bool told);

private:
    void Dress(const SkinsSelectionConfig::Skin& skin);

    int worn = -1;
    Ref<GameObject> decor;
};

}  // namespace game
