#include "engine/anim/CameraRig.h"

#include <cmath>

#include "engine/base/World.h"

namespace engine {

void CameraRig::OnEnable() { Snap(); }
void CameraRig::Snap() {
    velocity = {};
    MoveOn(INFINITY);
}
void CameraRig::LateUpdate() { MoveOn(Time().Delta()); }

void CameraRig::MoveOn(float step) {
    const auto pointOf = [this](const Transform& target, Vector3 offset) {
        return target.Position() + (turnsAlong ? target.Rotation() * offset : offset);
    };
    if (const Transform* target = follow.Get()) {
        const Vector3 place = pointOf(*target, followOffset);
        const bool lags = followTime > 0 && std::isfinite(step);
        transform.SetPosition(lags ? Vector3::SmoothDamp(transform.Position(), place, velocity, followTime, step)
                                   : place);
    }
    if (const Transform* target = lookAt.Get()) {
        const Quaternion turn = Quaternion::LookRotation(pointOf(*target, lookOffset) - transform.Position(),
                                                         rollsAlong ? target->Up() : Vector3::Up);
        const float part = lookTime > 0 ? 1 - std::exp(-step / lookTime) : 1;
        transform.SetRotation(Quaternion::Slerp(transform.Rotation(), turn, part));
    }
}

}  // namespace engine
