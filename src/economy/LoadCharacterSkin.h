#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game::SkinManagement {

// Dresses a character in one of the players' skins: the parts of his body take their looks from the parts of the same
// name of another model.
class LoadCharacterSkin : public Component {
public:
    struct Skin {
        int id = 0;
        Ref<GameObject> model;
    };
    std::vector<Skin> skins;
    bool BlockDetahObject = false;  // the character is a dead body itself and has none to dress

    int SelectedSkin() const { return selectedSkin; }
    // The player is the network view of his avatar, 0 for none. The first skin is the one that he keeps.
    void SetSkin(int number, int playerId);
    void ResetToDefaultSelectedSkin();

private:
    int selectedSkin = 0;
    int _defultSelectedSkin = -1;
};

}  // namespace game::SkinManagement
