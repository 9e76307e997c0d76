#pragma once

#include <deque>
#include <optional>

#include "engine/math/Quaternion.h"
#include "engine/net/NetworkStream.h"
#include "engine/net/ShowDelay.h"

namespace engine {

class Transform;

// Streams the local pose of an object and moves its copies smoothly after it. A component keeps one, passes its stream
// on to it, and steps it in every frame on devices that do not control the object. Copies are shown only as late as the
// line requires (see ShowDelay). If something else has moved a copy, it goes on from its new place.
class PoseSmoother {
public:
    float teleportDistance = 5;  // metres; a copy that is farther behind jumps
    float rounding = 1.0f / 30;  // seconds of extra delay that round the corners of the copy's path

    void Stream(NetworkStream& stream, const Transform& transform);
    // Used instead of Stream by components that read the pose themselves.
    void Hear(const NetworkStream& stream, Vector3 position, Quaternion rotation);
    void Step(Transform& transform, float seconds);

private:
    struct Moment {
        double time = 0;  // when it was sent
        Vector3 position;
        Quaternion rotation;
    };
    Moment Shown(double time) const;

    std::deque<Moment> moments;  // the first was reached already, the others are yet to come
    ShowDelay delay;
    int sender = 0;             // actor number; 0: this device moves it, or nobody has yet
    bool rests = false;         // the last two messages were equal: the object stands still
    std::optional<Vector3> at;  // where the copy was put last
};

}  // namespace engine
