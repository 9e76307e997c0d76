#include "online/vehicles/OrbitCamera.h"

#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/Camera.h"
#include "player/LookJoystick.h"
#include "player/ViewController.h"

namespace game::TarnwickOnline {

static Quaternion HeadingOf(const Transform& place) { return Quaternion::Euler(0, place.EulerAngles().y, 0); }
static Quaternion PitchOf(const Transform& place) { return Quaternion::Euler(place.EulerAngles().x, 0, 0); }

static Quaternion Within(Quaternion rotation, Quaternion middle, float limit) {
    const float angle = Quaternion::Angle(rotation, middle);
    return angle > limit ? Quaternion::Slerp(rotation, middle, (angle - limit) / angle) : rotation;
}

void OrbitCamera::Wake() {
    _pitch = PitchOf(transform);
    _yaw = HeadingOf(transform);
}

void OrbitCamera::Move(float yawDelta, float pitchDelta) {
    _yaw = _yaw * Quaternion::Euler(0, yawDelta, 0);
    _pitch = _pitch * Quaternion::Euler(pitchDelta, 0, 0);
    Constrain();
}

void OrbitCamera::Constrain() {
    if (!_target) return;
    _yaw = Within(_yaw, HeadingOf(_target->transform), _target->YawLimit);
    _pitch = Within(_pitch, PitchOf(_target->transform), _target->PitchLimit);
}

void OrbitCamera::Update() {
    if (!_target) return;
    const Quaternion turned =
        Quaternion::Lerp(transform.Rotation(), _yaw * _pitch, Math::Clamp01(Time().SmoothDelta() * _damping));
    transform.SetPose(_target->transform.Position() + turned * (Vector3::Back * _distance), turned);
}

void CameraMouseInput::Update() {
    const Vector2 drag = LookJoystick::DeltaPos() * (360 / Input().ScreenSize().y);
    if (_cam && drag != Vector2::Zero) _cam->Move(drag.x, -drag.y);
}

void LookAtCamera::Update() {
    const ViewController* view = ViewController::Instance();
    const Camera* eyes = view && view->currentCamera ? view->currentCamera.Get() : Camera::Main();
    if (eyes) transform.LookAt(eyes->transform.Position());
}

}  // namespace game::TarnwickOnline
