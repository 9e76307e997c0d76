#pragma once

#include "engine/math/Quaternion.h"
#include "engine/net/NetworkStream.h"

namespace engine {

class Transform;

// Streams a local pose and moves the copies smoothly after it. A component keeps one, hands it the stream and steps
// it every frame on devices that do not control the object.
class PoseSmoother {
public:
    float teleportDistance = 5;  // farther behind than this, the copy jumps

    void Stream(NetworkStream& stream, const Transform& transform);
    void Step(Transform& transform, float seconds);

private:
    Vector3 position;
    Quaternion rotation;
    double sentTime = 0;
    float left = 0;  // seconds until the copy shall be there
    bool received = false;
};

}  // namespace engine
