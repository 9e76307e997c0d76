#include "core/CameraControlInput.h"

#include "engine/input/Input.h"
#include "player/ViewController.h"

namespace game {

bool CameraControlInput::IntersectsWithUI(Vector2 position) const {
    const ViewController* view = ViewController::Instance();
    return !(view && view->ShouldIgnoreVehicleCameraUIBlocking()) && pointerLocation.IsPointerOverUI(position);
}

void CameraControlInput::Finish() {
    isRotating = false;
    delta = lastTouchPosition = {};
    touchIndex = -1;
}

void CameraControlInput::Tick() {
    const auto& touches = Input().Touches();
    if (touchIndex >= int(touches.size())) Finish();
    if (touchIndex >= 0) {
        const Touch& touch = touches[touchIndex];
        if (!touch.IsDown()) {
            Finish();
        } else if (touch.phase != Touch::Phase::Began) {
            delta = touch.position - lastTouchPosition;
            lastTouchPosition = touch.position;
        }
        if (touchIndex >= 0) return;
    }
    for (int i = 0; i < int(touches.size()); ++i) {
        const Touch& touch = touches[i];
        if (touch.phase != Touch::Phase::Began || IntersectsWithUI(touch.position) ||
            !pointerLocation.IsPointerOverCameraControlArea(touch.position))
            continue;
        isRotating = true;
        delta = {};
        lastTouchPosition = touch.position;
        touchIndex = i;
        return;
    }
}

}  // namespace game
