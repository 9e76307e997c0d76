#include "player/VirtualCameraMobileInputFeeder.h"

#include "engine/anim/CameraRig.h"
#include "engine/input/Input.h"
#include "player/LookJoystick.h"

namespace game {

void VirtualCameraMobileInputFeeder::Start() {
    CameraRig::axisSource = [feeder = Ref<VirtualCameraMobileInputFeeder>(this)](std::string_view axis) {
        return feeder ? feeder->GetAxis(axis) : Input().Axis(axis);
    };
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

}  // namespace game
