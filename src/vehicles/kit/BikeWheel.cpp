#include "vehicles/kit/BikeWheel.h"

#include "engine/base/Clock.h"

namespace game::Trundor {

void BikeWheel::Update() {
    const Pose pose = WheelCollider->GetPose();
    Position = pose.position;
    Rotation = pose.rotation;
    CurrentRotateAngle = std::fmod(CurrentRotateAngle + RPM() * Time().Delta() * 6.28f, 360.0f);
    if (WheelView) WheelView->SetLocalRotation(Quaternion::AngleAxis(CurrentRotateAngle, Vector3::Right));
}

void BikeWheel::MoveObject(Vector3 offset) {
    Wheel::MoveObject(offset);
    if (UpdateWheelPosition && WheelView) WheelView->SetLocalPosition(WheelView->LocalPosition() + offset);
}

}  // namespace game::Trundor
