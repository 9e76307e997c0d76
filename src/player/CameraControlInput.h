#pragma once

#include "core/ICameraControlInput.h"
#include "core/PointerLocation.h"
#include "engine/input/Input.h"

namespace game {

// Turns the camera with one finger that went down on the right half of the screen, outside of all controls.
class CameraControlInput : public ICameraControlInput {
public:
    Vector2 Delta() const override { return delta; }
    bool HasInput() const override { return isRotating; }
    void Tick() override;
    bool BeganOnControl() const { return onControl; }  // such as a thumb on a pedal

private:
    bool IntersectsWithUI(Vector2 position) const;
    const Touch* FindNewDrag() const;  // a touch that begins in this frame, or null

    PointerLocation pointerLocation;
    Vector2 delta, lastTouchPosition;
    bool isRotating = false, onControl = false;
    int finger = 0;  // id of the touch that turns the camera
};

}  // namespace game
