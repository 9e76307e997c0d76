#pragma once

#include "engine/ui/Graphic.h"

namespace game::TarnwickOnline {

// Four strokes round the crosshair that flash when this device's player has hit somebody. The crosshair itself belongs
// to the play screen.
class bl_Crosshair : public Graphic {
public:
    Color HitMarkerColor{1, 0.35f, 0.3f};
    float Duration = 0.35f;  // seconds
    float gap = 9, length = 12, thickness = 3;

    void OnHit();

    void OnEnable() override;
    void OnDisable() override;
    void Paint(CanvasBrush& brush) override;

private:
    double hitAt = -1000;  // game time
};

}  // namespace game::TarnwickOnline
