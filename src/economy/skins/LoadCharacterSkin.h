#pragma once

#include <optional>
#include <vector>

#include "economy/skins/LoadSkinPresetBase.h"
#include "engine/render/Humanoid.h"

namespace game::SkinManagement {

// Dresses a character in one of the players' skins: the parts of his body take their looks from the parts of the same
// name of another model.
class LoadCharacterSkin : public LoadSkinPresetBase {
public:
    struct Skin {
        int id = 0;
        Ref<GameObject> model;
        std::optional<HumanoidLooks> looks = {};  // of a whole person, who has bones; the model is one who wears them
    };
    std::vector<Skin> skins;
    bool BlockDetahObject = false;  // the character is a dead body itself and has none to dress

    int SelectedSkin() const { return selectedSkin; }
    // The first skin is the one that he keeps.
    void SetSkin(int number, int playerId) override;
    void ResetToDefaultSelectedSkin();

private:
    int selectedSkin = 0;
    int _defultSelectedSkin = -1;
};

}  // namespace game::SkinManagement
