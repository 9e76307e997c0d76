#pragma once

// No scene of the game has this component.

#include "engine/math/Curve.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasRect.h"
#include "weapons/hud/Element.h"
#include "weapons/motion/Spring.h"

namespace game::Ombrevo::Kestrune {

class MovementBehaviour;

// A crosshair that grows with every shot and movement. A dot replaces it while the weapon is put away.
class Crosshair : public Element {
public:
    Ref<CanvasGroup> crosshairCanvasGroup, dotCanvasGroup;
    Ref<CanvasRect> mainRectTransform;
    Vector2 minMaxScale{50, 200};
    float defaultScale = 50;
    float interpolationSpeed = 7, interpolationSpeedDot = 50;
    SpringSettings interpolationSizeDelta;
    float jumpingScaleAddition = 50, crouchingScaleAddition = -20, movementScaleAddition = 25,
          runningScaleAddition = 15;
    float disabledVisibility = 0.6f;
    Curve spreadIncrease = Curve::Constant(0);  // added size for the number of shots in a burst

protected:
    void Tick() override;

private:
    struct Aim {
        float size, crosshair, dot, scale;
    };
    Aim Wanted() const;

    Ref<MovementBehaviour> movementBehaviour;
    float crosshairLocalScale = 0, crosshairVisibility = 1, dotVisibility = 0;
    Spring springCrosshairSizeDelta;
};

}  // namespace game::Ombrevo::Kestrune
