#pragma once

#include "engine/ui/Graphic.h"

namespace game {

// Draws a crosshair as bars round a dot, further apart the more the weapon recoils.
class CrosshairShape : public Graphic {
public:
    int bars = 4;
    float gap = 7, length = 9, thickness = 3;  // canvas units
    float dot = 4;

    void Paint(CanvasBrush& brush) override;
};

}  // namespace game
