#include "engine/physics/MovingFloor.h"

#include "engine/base/Transform.h"

namespace engine {

Pose MovingFloor::Carry(const Pose& rider, const Pose& before) const {
    const Quaternion turn = transform.Rotation() * before.rotation.Inverse();
    const Vector3 ahead = (turn * rider.rotation * Vector3::Forward).WithY(0);
    return {transform.Position() + turn * (rider.position - before.position), Quaternion::LookRotation(ahead)};
}

}  // namespace engine
