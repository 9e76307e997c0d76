#pragma once

#include "engine/base/Component.h"
#include "engine/input/Input.h"

namespace game {

// Belongs on every window that opens over the play screen. While one is open, keys work only its own controls; the
// player's death closes it.
class WindowOverGame : public Component {
public:
    void OnEnable() override { Input().CoverGame(true); }
    void OnDisable() override { Input().CoverGame(false); }
};

}  // namespace game
