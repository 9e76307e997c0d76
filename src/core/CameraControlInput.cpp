#include "core/CameraControlInput.h"

#include "core/Layers.h"
#include "core/UserInputManager.h"
#include "engine/input/Input.h"
#include "engine/ui/CanvasSystem.h"
#include "player/LookJoystick.h"
#include "player/ViewController.h"
#include "vehicles/TanksControlls.h"

namespace game {

bool PointerLocation::IsPointerOverCameraControlArea(Vector2 position) const {
    const UserInputManager* input = UserInputManager::Instance();
    if (input && input->PlatformType() == PlatformType::PC) return true;
    return position.x > float(int(Input().ScreenSize().x) / 2);
}

bool PointerLocation::IsPointerOverUI(Vector2 position) const {
    for (const GameObject* object : Canvases().ObjectsAt(position))
        if (object->Layer() == Layer::UI) return true;
    return false;
}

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

float VirtualCameraMobileInputFeeder::GetAxis(std::string_view name) {
    const Vector2 look = LookJoystick::DeltaPos();
    if (name == _touchXMapTo) return look.x / _touchSpeedSensitivityX;
    if (name == _touchYMapTo) return look.y / _touchSpeedSensitivityY;
    return Input().Axis(name);
}

void VirtualCameraMobileInputFeeder::Update() {
    if (!camBrain || !camTransformDir) return;
    const Vector3 way = (camTransformDir->Position() - camBrain->transform.Position()).WithY(0);
    if (way != Vector3::Zero) camTransformDir->SetRotation(Quaternion::LookRotation(way.Normalized()));
}

void OnScreenButtonCustom::OnPointerDown(Pointer& pointer) {
    Send(1);
    if (TanksControlls* tank = TanksControlls::Instance()) tank->VerticalValue = dir;
    pressed = true;
    pointerId = pointer.id;
}

void OnScreenButtonCustom::Disable() {
    if (!pressed) return;
    Send(0);
    if (TanksControlls* tank = TanksControlls::Instance()) tank->VerticalValue = 0;
    pressed = false;
}

void OnScreenButtonCustom::Update() {
    const Pointer* pointer = pressed ? Canvases().FindPointer(pointerId) : nullptr;
    if (pressed && (!pointer || !pointer->isDown)) Disable();
}

void OnScreenTriggerEnterExit::Set(float newValue) {
    if (value == newValue) return;
    value = newValue;
    Send(value);
}

void CustomButton::OnPointerEnter(Pointer& pointer) {
    Button::OnPointerEnter(pointer);
    inside = true;
}

void CustomButton::OnPointerExit(Pointer& pointer) {
    Button::OnPointerExit(pointer);
    inside = false;
}

}  // namespace game
