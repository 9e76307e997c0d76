#include "engine/net/PoseSmoother.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Transform.h"
#include "engine/math/MathHelpers.h"

namespace engine {

static constexpr double interval = 0.1;  // seconds between two messages, mostly

void PoseSmoother::Stream(NetworkStream& stream, const Transform& transform) {
    if (stream.IsWriting()) {
        stream.Write(transform.LocalPosition());
        stream.Write(transform.LocalRotation());
        sender = 0;
        return;
    }
    const auto position = stream.Read<Vector3>();
    Hear(stream, position, stream.Read<Quaternion>());
}

void PoseSmoother::Hear(const NetworkStream& stream, Vector3 position, Quaternion rotation) {
    const double now = Time().RealNow() - Time().RealDelta();  // time of the last frame, which lacked this message
    const Moment heard{stream.SentTime(), position, rotation};
    if (std::exchange(sender, stream.Sender()) != stream.Sender()) {  // the new sender has another clock
        moments = {heard};
        delay = {};
        delay.Hear(heard.time - interval, now);
        rests = false;
        at = {};
        return;
    }
    const Moment last = moments.back();
    if (heard.time <= last.time) {  // Step has given the last pose a later time
        moments.back() = {last.time, position, rotation};
        return;
    }
    // No messages come while the object stands still, so after a pause it has only just begun to move.
    constexpr double rest = 3.5 * interval;
    if (heard.time > last.time + (rests ? interval : rest))
        moments.push_back({heard.time - interval, last.position, last.rotation});
    delay.Hear(moments.back().time, now);
    delay.GoOnFrom(moments.back().time, now);
    rests = position == last.position && rotation == last.rotation;
    moments.push_back(heard);
    constexpr size_t most = 20;
    if (moments.size() > most) moments.pop_front();
}

PoseSmoother::Moment PoseSmoother::Shown(double time) const {
    const Moment& before = moments.front();
    if (moments.size() < 2 || time <= before.time) return before;
    const Moment& next = moments[1];
    if ((next.position - before.position).Length() > teleportDistance) return before;
    const float part = float((time - before.time) / (next.time - before.time));
    return {time, Vector3::Lerp(before.position, next.position, part),
            Quaternion::Slerp(before.rotation, next.rotation, part)};
}

void PoseSmoother::Step(Transform& transform, float seconds) {
    if (moments.empty()) return;
    const double time = delay.Shown(Time().RealNow());
    const Vector3 from = transform.LocalPosition();
    constexpr float elsewhere = 0.3f;  // metres; farther from `at`, something else has moved the copy
    if (!at || (from - *at).SqrLength() > elsewhere * elsewhere) {
        Moment last = moments.back();
        last.time = std::max(last.time, time + interval);
        moments = {{time, from, transform.LocalRotation()}, last};
    }
    while (moments.size() > 1 && moments[1].time <= time) moments.pop_front();
    const Moment shown = Shown(time);
    const bool isFar = (shown.position - from).Length() > teleportDistance;
    const float part = isFar || rounding <= 0 ? 1 : Math::Clamp01(seconds / rounding);
    at = Vector3::Lerp(from, shown.position, part);
    transform.SetLocalPose(*at, Quaternion::Slerp(transform.LocalRotation(), shown.rotation, part));
}

}  // namespace engine
