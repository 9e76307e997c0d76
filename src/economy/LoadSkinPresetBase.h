#pragma once

#include "engine/base/Component.h"

namespace game {

// Gives a weapon or model the looks that the player has chosen for it.
class LoadSkinPresetBase : public Component {
public:
    virtual void SetSkin(int number, int playerId) = 0;
    virtual void LoadSkin() = 0;  // the chosen one
};

}  // namespace game
