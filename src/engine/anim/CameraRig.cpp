/*
 * Each frame adds the player's turn, moves the rig towards its place beside the target, lets the
 * stages correct that place, and then turns the rig. The smoothing continues from the position
 * before correction, so what the stages change doesn't feed back into it.
 */
#include "engine/anim/CameraRig.h"

#include <algorithm>
#include <cmath>

#include "engine/base/World.h"
#include "engine/input/Input.h"

namespace engine {

void CameraRig::OnEnable() { Snap(); }
void CameraRig::Snap() {
    velocity = {};
    free = transform.Position();
    turned = {};
    // An infinite step switches off the lag of the position, and makes exp(-step / lookTime) 0, so
    // the rotation is also reached at once.
    MoveOn(INFINITY);
}
void CameraRig::LateUpdate() {
    ReadAxes();
    MoveOn(Time().Delta());
}

void CameraRig::ReadAxes() {
    const auto read = [](const std::string& axis) {
        if (axis.empty()) return 0.0f;
        return *axisSource ? (*axisSource)(axis) : Input().Axis(axis);
    };
    turned += Vector2(read(turnAxis), read(tiltAxis)) * turnSpeed;
    turned.y = std::clamp(turned.y, -80.0f, 80.0f);
}

void CameraRig::MoveOn(float step) {
    const auto pointOf = [this](const Transform& target, Vector3 offset) {
        return target.Position() + (turnsAlong ? target.Rotation() * offset : offset);
    };
    if (const Transform* target = follow.Get()) {
        const Vector3 place = pointOf(*target, Quaternion::Euler(-turned.y, turned.x, 0) * followOffset);
        const bool lags = followTime > 0 && std::isfinite(step);
        free = lags ? Vector3::SmoothDamp(free, place, velocity, followTime, step) : place;
    } else {
        free = transform.Position();
    }
    Vector3 place = free;
    for (CameraRigStage* stage : GetComponents<CameraRigStage>()) place = stage->Correct(place);
    transform.SetPosition(place);
    // The direction is taken after the stages have moved the rig, so it still faces the target
    // from the corrected place.
    if (const Transform* target = lookAt.Get()) {
        const Quaternion turn = Quaternion::LookRotation(pointOf(*target, lookOffset) - transform.Position(),
                                                         rollsAlong ? target->Up() : Vector3::Up);
        // The part depends on the time passed, not on the number of frames: with lookTime 0.1, one
        // step of 0.1 s covers 63% of the turn, as do two of 0.05 s.
        const float part = lookTime > 0 ? 1 - std::exp(-step / lookTime) : 1;
        transform.SetRotation(Quaternion::Slerp(transform.Rotation(), turn, part));
    }
}

}  // namespace engine
