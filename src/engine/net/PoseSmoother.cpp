#include "engine/net/PoseSmoother.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Transform.h"
#include "engine/math/MathHelpers.h"

namespace engine {

void PoseSmoother::Stream(NetworkStream& stream, const Transform& transform) {
    if (stream.IsWriting()) {
        stream.Write(transform.LocalPosition());
        stream.Write(transform.LocalRotation());
        return;
    }
    const Moment sent{stream.SentTime(), stream.Read<Vector3>(), stream.Read<Quaternion>()};
    constexpr double interval = 0.1, delay = 2 * interval, rest = 3.5 * interval, farOff = 0.5;  // seconds
    if (!moments.empty()) {
        if (sent.time <= moments.back().time) return;
        // Nothing is sent while it rests. It has only just begun to move.
        if (sent.time > moments.back().time + rest) {
            moments.push_back(moments.back());
            moments.back().time = sent.time - interval;
        }
    }
    moments.push_back(sent);
    constexpr size_t most = 20;
    if (moments.size() > most) moments.pop_front();
    const double off = sent.time - delay - shownTime;
    shownTime += std::abs(off) > farOff ? off : off * 0.1;  // one that is late does not change much
}

PoseSmoother::Moment PoseSmoother::Shown() const {
    const Moment& before = moments.front();
    if (moments.size() < 2 || shownTime <= before.time) return before;
    const Moment& next = moments[1];
    if ((next.position - before.position).Length() > teleportDistance) return before;
    const float part = float((shownTime - before.time) / (next.time - before.time));
    return {shownTime, Vector3::Lerp(before.position, next.position, part),
            Quaternion::Slerp(before.rotation, next.rotation, part)};
}

void PoseSmoother::Step(Transform& transform, float seconds) {
    if (moments.empty()) return;
    shownTime += seconds;
    while (moments.size() > 1 && moments[1].time <= shownTime) moments.pop_front();
    const Moment shown = Shown();
    const Vector3 from = transform.LocalPosition();
    const bool jumps = !std::exchange(started, true) || (shown.position - from).Length() > teleportDistance;
    constexpr float quickness = 15;  // parts of the way in a second
    const float part = jumps ? 1 : Math::Clamp01(quickness * seconds);
    transform.SetLocalPose(Vector3::Lerp(from, shown.position, part),
                           Quaternion::Slerp(transform.LocalRotation(), shown.rotation, part));
}

}  // namespace engine
