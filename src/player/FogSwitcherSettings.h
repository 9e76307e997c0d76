#pragma once

#include "engine/ui/Toggle.h"

namespace game {

// The setting that turns off the fog of the maps.
class FogSwitcherSettings : public Component {
public:
    Ref<Toggle> toggle;

    void Initialize();
    static bool GetSavedValue();
    void Switch(bool on);
};

}  // namespace game
