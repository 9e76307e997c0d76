#pragma once

#include <string_view>

#include "engine/ui/CanvasRect.h"

namespace game {

class MainUIManager;

// Where a control of the play screen stands on the screen, and how large it is. The player can arrange some of them.
struct ControlPlace {
    Vector3 position, scale;

    // By its name; null when there is none. The play screen's own counts more than a part of another one.
    static CanvasRect* Find(const MainUIManager& hud, std::string_view name);
    // Where it stands as long as the player hasn't moved it, on a screen of this shape. Also for hidden ones.
    static ControlPlace HomeOf(const CanvasRect& control);
    // Before it is moved for the first time.
    static void KeepHome(const CanvasRect& control);
    static bool HasLeftHome(const CanvasRect& control);
};

}  // namespace game
