#pragma once

#include <deque>

#include "engine/math/Quaternion.h"
#include "engine/net/NetworkStream.h"

namespace engine {

class Transform;

// Streams a local pose and moves the copies smoothly after it. A component keeps one, hands it the stream and steps
// it every frame on devices that do not control the object. The copies are as far behind as two messages are apart, so
// that one of them can be late or lost and nobody sees it.
class PoseSmoother {
public:
    float teleportDistance = 5;  // farther behind than this, the copy jumps

    void Stream(NetworkStream& stream, const Transform& transform);
    void Step(Transform& transform, float seconds);

private:
    struct Moment {
        double time = 0;  // when it was sent
        Vector3 position;
        Quaternion rotation;
    };
    Moment Shown() const;

    std::deque<Moment> moments;  // the first is over, the others are yet to be shown
    double shownTime = 0;        // what is shown now was sent then
    bool started = false;
};

}  // namespace engine
