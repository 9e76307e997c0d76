#pragma once

#include "engine/base/Component.h"
#include "engine/math/Quaternion.h"

namespace game::TarnwickOnline {

// On what a camera circles: how far that may turn away from the way this looks, in degrees.
class FocusPoint : public Component {
public:
    float YawLimit = 45, PitchLimit = 45;
};

// Circles round a point and glides to where it was turned.
class OrbitCamera : public Component {
public:
    Ref<FocusPoint> _target;
    float _distance = 5;  // metres
    float _damping = 2;   // part of the way in a second

    void Move(float yawDelta, float pitchDelta);  // degrees
    float Yaw() const { return _yaw.EulerAngles().y; }
    float Pitch() const { return _pitch.EulerAngles().x; }

    void Wake() override;
    void Update() override;

private:
    void Constrain();

    Quaternion _pitch, _yaw;  // about the horizontal and the vertical axis alone
};

// Turns the camera as far as the mouse is dragged: by a full circle over the height of the screen.
class CameraMouseInput : public Component {
public:
    Ref<OrbitCamera> _cam;

    void Update() override;

private:
    Vector2 _prevMousePos;
};

// Keeps an object turned towards who looks at it.
class LookAtCamera : public Component {
public:
    void Update() override;
};

}  // namespace game::TarnwickOnline
