#include "engine/anim/MomentCursor.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/AnimationClip.h"
#include "engine/base/Component.h"
#include "engine/base/Log.h"

namespace engine::detail {

void MomentCursor::Follow(const AnimationClip& next, double time) {
    if (clip == &next) return;
    const bool starts = clip == nullptr;
    clip = &next;
    round = clip->loops ? std::floor(time) : 0;
    if (round > 0) --round;  // a moment at the end of a round lies at the start of the next
    index = 0;
    while (true) {
        const MomentCursor before = *this;
        double at;
        if (!Next(time, at)) return;
        if (starts && at == time) {
            *this = before;
            return;
        }
    }
}

const AnimationEvent* MomentCursor::Next(double upTo, double& at) {
    if (!clip || clip->events.empty() || (!clip->loops && round > 0)) return nullptr;
    const AnimationEvent& event = clip->events[index];
    at = round + std::clamp(event.time / clip->length, 0.0f, 1.0f);
    if (at > upTo) return nullptr;
    if (++index == clip->events.size()) {
        index = 0;
        ++round;
    }
    return &event;
}

void CallMoment(GameObject& object, const AnimationEvent& moment) {
    const ValueList values = moment.value.IsNothing() ? ValueList{} : ValueList{moment.value};
    for (size_t i = 0; i < object.Components().size(); ++i) {
        Component& component = *object.Components()[i];
        try {
            component.CallWith(moment.method, values);
        } catch (...) {
            Log::Exception(component.Type().name, std::current_exception());
        }
    }
}

}  // namespace engine::detail
