#pragma once

#include "engine/base/Component.h"
#include "engine/math/Quaternion.h"

namespace game::TarnwickOnline {

// On the object that an OrbitCamera circles: degrees by which the camera may turn away from the direction in which this
// object looks.
class FocusPoint : public Component {
public:
    float YawLimit = 45, PitchLimit = 45;
};

// A camera that circles round a point, and glides to where the player has turned it.
class OrbitCamera : public Component {
public:
    Ref<FocusPoint> _target;
    float _distance = 5;  // metres
    float _damping = 2;   // share of the remaining way, per second

    void Move(float yawDelta, float pitchDelta);  // degrees
    float Yaw() const { return _yaw.EulerAngles().y; }
    float Pitch() const { return _pitch.EulerAngles().x; }

    void Wake() override;
    void Update() override;

private:
    void Constrain();

    Quaternion _pitch, _yaw;  // rotation about the horizontal axis only, and about the vertical one only
};

// Turns the camera as the player looks round. A mouse that moves by the height of the screen turns it by a full circle.
class CameraMouseInput : public Component {
public:
    Ref<OrbitCamera> _cam;

    void Update() override;
};

// Keeps an object turned towards the player's camera.
class LookAtCamera : public Component {
public:
    void Update() override;
};

}  // namespace game::TarnwickOnline
