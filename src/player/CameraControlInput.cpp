#include "player/CameraControlInput.h"

#include "engine/input/Input.h"
#include "player/ViewController.h"

namespace game {

bool CameraControlInput::IntersectsWithUI(Vector2 position) const {
    const ViewController* view = ViewController::Instance();
    return !(view && view->ShouldIgnoreVehicleCameraUIBlocking()) && pointerLocation.IsPointerOverUI(position);
}

void CameraControlInput::Tick() {
    const Touch* followed = isRotating ? Input().FindTouch(finger) : nullptr;
    // One that begins is a new touch, even if it has the number of the last one.
    if (followed && followed->IsDown() && followed->phase != Touch::Phase::Began) {
        delta = followed->position - lastTouchPosition;
        lastTouchPosition = followed->position;
        return;
    }
    isRotating = false;
    delta = {};
    for (const Touch& touch : Input().Touches()) {
        if (touch.phase != Touch::Phase::Began || IntersectsWithUI(touch.position) ||
            !pointerLocation.IsPointerOverCameraControlArea(touch.position))
            continue;
        isRotating = true;
        finger = touch.id;
        lastTouchPosition = touch.position;
        return;
    }
}

}  // namespace game
