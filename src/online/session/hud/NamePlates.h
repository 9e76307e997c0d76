#pragma once

#include "engine/ui/Graphic.h"

namespace engine {
class Camera;
}

namespace game::TarnwickOnline {

// Draws the name plates of all bodies and the signs of flags, below everything else on the screen.
class NamePlates : public Graphic {
public:
    void Paint(CanvasBrush& brush) override;
    void LateUpdate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    static const Camera* TargetCamera();  // null while nothing is drawn
    void HideAll();
    void ShowAll();
};

}  // namespace game::TarnwickOnline
