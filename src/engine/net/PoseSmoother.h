#pragma once

#include <deque>
#include <optional>

#include "engine/math/Quaternion.h"
#include "engine/net/NetworkStream.h"
#include "engine/net/ShowDelay.h"

namespace engine {

class Transform;

// Streams a local pose and moves the copies smoothly after it. A component keeps one, hands it the stream and steps
// it every frame on devices that do not control the object. The copies are only as far behind as the line needs.
// Whatever else has moved one, it goes on from there.
class PoseSmoother {
public:
    float teleportDistance = 5;  // farther behind than this, the copy jumps
    float rounding = 1.0f / 30;  // seconds that it comes later, so that its way has no corners

    void Stream(NetworkStream& stream, const Transform& transform);
    void Hear(const NetworkStream& stream, Vector3 position, Quaternion rotation);  // for who reads the pose himself
    void Step(Transform& transform, float seconds);

private:
    struct Moment {
        double time = 0;  // when it was sent
        Vector3 position;
        Quaternion rotation;
    };
    Moment Shown(double time) const;

    std::deque<Moment> moments;  // the first is over, the others are yet to be shown
    ShowDelay delay;
    int sender = 0;             // actor number; 0: this device moves it, or nobody has yet
    bool rests = false;         // it was told twice where it is
    std::optional<Vector3> at;  // where the copy was put last
};

}  // namespace engine
