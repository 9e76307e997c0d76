#pragma once

#include "engine/ui/Graphic.h"

namespace game {

// The red rim: strongest at the edges of the screen, clear in the middle.
class DamageRim : public Graphic {
public:
    float width = 0.22f;  // part of the screen's height

    void Paint(CanvasBrush& brush) override;
};

}  // namespace game
