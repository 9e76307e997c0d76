#pragma once

#include "engine/base/Component.h"

namespace game::SkinManagement {

// Which of the players' skins a character wears.
class LoadCharacterSkin : public Component {
public:
    bool BlockDetahObject = false;  // the character is a dead body itself and has none to dress

    int SelectedSkin() const { return selectedSkin; }
    // The player is the network view of his avatar, 0 for none.
    void SetSkin(int number, int /*playerId*/) { selectedSkin = number; }

private:
    int selectedSkin = 0;
};

}  // namespace game::SkinManagement
