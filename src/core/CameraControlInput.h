#pragma once

#include "engine/base/Component.h"
#include "engine/input/OnScreenControl.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/ui/Button.h"

namespace game {

// Where on the screen a finger steers a vehicle's camera.
class PointerLocation {
public:
    bool IsPointerOverCameraControlArea(Vector2 position) const;  // the right half; everywhere on a computer
    bool IsPointerOverUI(Vector2 position) const;
};

class ICameraControlInput {
public:
    virtual ~ICameraControlInput() = default;
    virtual Vector2 Delta() const = 0;  // pixels since the last tick
    virtual bool HasInput() const = 0;
    virtual void Tick() = 0;  // once a frame
};

// Follows one finger that went down on the right half of the screen, beside all controls.
class CameraControlInput : public ICameraControlInput {
public:
    Vector2 Delta() const override { return delta; }
    bool HasInput() const override { return isRotating; }
    void Tick() override;

private:
    bool IntersectsWithUI(Vector2 position) const;
    void Finish();

    PointerLocation pointerLocation;
    Vector2 delta, lastTouchPosition;
    bool isRotating = false;
    int touchIndex = -1;  // in the device's list
};

// Turns with the view of a camera, and answers what the look area or the mouse say to a camera rig.
class VirtualCameraMobileInputFeeder : public Component {
public:
    std::string _touchXMapTo = "Mouse X", _touchYMapTo = "Mouse Y";
    float _touchSpeedSensitivityX = 3, _touchSpeedSensitivityY = 3;
    Ref<Camera> camBrain;
    Ref<Transform> camTransformDir;

    float GetAxis(std::string_view name);

    void Update() override;
};

// Drives a control of an input device for as long as it is pressed, and the tank controls with it.
class OnScreenButtonCustom : public OnScreenControl, public HandlesPress {
public:
    float dir = 0;  // what the tank controls read meanwhile

    bool Pressed() const { return pressed; }
    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer&) override { Disable(); }
    void Disable();

    void Update() override;

private:
    bool pressed = false;
    int pointerId = 0;
};

// Drives a control for as long as a pointer is over it.
class OnScreenTriggerEnterExit : public OnScreenControl, public HandlesHover {
public:
    void OnPointerEnter(Pointer&) override { Set(1); }
    void OnPointerExit(Pointer&) override { Set(0); }
    void Disable() { Set(0); }

private:
    void Set(float newValue);
    float value = 0;
};

// A button that tells whether it is held and whether a pointer is over it.
class CustomButton : public Button {
public:
    bool IsPointerInside() const { return inside; }
    bool Pressed() const { return IsActiveAndEnabled() && IsInteractable() && IsPressed(); }

    void OnPointerEnter(Pointer& pointer) override;
    void OnPointerExit(Pointer& pointer) override;

private:
    bool inside = false;
};

}  // namespace game
