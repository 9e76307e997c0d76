#pragma once

#include "engine/ui/Graphic.h"

namespace game {

// A coloured rim: strongest at the edges of the screen, clear in the middle.
class DamageRim : public Graphic {
public:
    float width = 0.22f;  // part of the screen's height
    Color edge{0.85f, 0.05f, 0.05f, 0.75f};

    void Paint(CanvasBrush& brush) override;
};

}  // namespace game
