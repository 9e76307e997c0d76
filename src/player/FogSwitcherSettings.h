#pragma once

#include "engine/ui/Toggle.h"

namespace game {

// Lets the player do without the fog of a map.
class FogSwitcherSettings : public Component {
public:
    Ref<Toggle> toggle;

    void Initialize();
    static bool GetSavedValue();
    void Switch(bool on);
};

}  // namespace game
