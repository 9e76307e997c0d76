#pragma once

#include <string_view>

#include "engine/ui/CanvasRect.h"

namespace game {

class MainUIManager;

// Position and size of a control of the play screen. The player can rearrange some of them.
struct ControlPlace {
    Vector3 position, scale;

    // Returns the control with this name, or null. One directly on the play screen comes before one inside another
    // control.
    static CanvasRect* Find(const MainUIManager& hud, std::string_view name);
    // Returns the place that the control has on a screen of this shape while the player hasn't moved it. Also works for
    // hidden controls.
    static ControlPlace HomeOf(const CanvasRect& control);
    // Remembers the original place. Must be called before the control is moved for the first time.
    static void KeepHome(const CanvasRect& control);
    static bool HasLeftHome(const CanvasRect& control);
};

}  // namespace game
