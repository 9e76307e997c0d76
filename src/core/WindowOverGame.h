#pragma once

#include "engine/base/Component.h"
#include "engine/input/Input.h"

namespace game {

// Belongs on every window that opens over the play screen. While such a window is open, keys work only its controls.
// The window closes when the player dies.
class WindowOverGame : public Component {
public:
    void OnEnable() override { Input().CoverGame(true); }
    void OnDisable() override { Input().CoverGame(false); }
};

}  // namespace game
