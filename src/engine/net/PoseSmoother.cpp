#include "engine/net/PoseSmoother.h"

#include <algorithm>

#include "engine/base/Transform.h"

namespace engine {

void PoseSmoother::Stream(NetworkStream& stream, const Transform& transform) {
    if (stream.IsWriting()) {
        stream.Write(transform.LocalPosition());
        stream.Write(transform.LocalRotation());
        return;
    }
    const auto newPosition = stream.Read<Vector3>();
    const auto newRotation = stream.Read<Quaternion>();
    if (stream.SentTime() < sentTime) return;
    // The copy arrives when the next message is due. One that comes after a rest is not late.
    left = std::exchange(received, true) ? std::clamp(float(stream.SentTime() - sentTime), 0.02f, 0.2f) : 0;
    sentTime = stream.SentTime();
    position = newPosition;
    rotation = newRotation;
}

void PoseSmoother::Step(Transform& transform, float seconds) {
    if (!received) return;
    const float part = left > seconds ? seconds / left : 1;
    left = std::max(0.0f, left - seconds);
    const Vector3 from = transform.LocalPosition();
    const bool jump = (position - from).Length() > teleportDistance;
    transform.SetLocalPose(jump ? position : Vector3::Lerp(from, position, part),
                           jump ? rotation : Quaternion::Slerp(transform.LocalRotation(), rotation, part));
}

}  // namespace engine
