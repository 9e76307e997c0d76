#include "player/CameraControlInput.h"

#include "engine/input/Input.h"
#include "player/UserInputManager.h"
#include "player/ViewController.h"

namespace game {

bool CameraControlInput::IntersectsWithUI(Vector2 position) const {
    const ViewController* view = ViewController::Instance();
    return !(view && view->ShouldIgnoreVehicleCameraUIBlocking()) && pointerLocation.IsPointerOverUI(position);
}

const Touch* CameraControlInput::FindNewDrag() const {
    for (const Touch& touch : Input().Touches())
        if (touch.phase == Touch::Phase::Began && !IntersectsWithUI(touch.position) &&
            pointerLocation.IsPointerOverCameraControlArea(touch.position))
            return &touch;
    return nullptr;
}

void CameraControlInput::Tick() {
    const Touch* followed = isRotating ? Input().FindTouch(finger) : nullptr;
    const Touch* begun = FindNewDrag();
    // A mouse begins a new drag after each rest, also while the fire button is held, which counts as a touch too.
    const UserInputManager* input = UserInputManager::Instance();
    const bool takesOver = begun && input && input->PlatformType() == PlatformType::PC;
    // A touch that begins now is a new one, even if it has the id of the last.
    if (followed && followed->IsDown() && followed->phase != Touch::Phase::Began && !takesOver) {
        delta = followed->position - lastTouchPosition;
        lastTouchPosition = followed->position;
        return;
    }
    isRotating = begun;
    delta = begun ? begun->delta : Vector2();
    if (!begun) return;
    finger = begun->id;
    onControl = pointerLocation.IsPointerOverUI(begun->position);
    lastTouchPosition = begun->position;
}

}  // namespace game
