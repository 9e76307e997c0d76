#pragma once

#include <cstddef>

namespace engine {

class AnimationClip;
class GameObject;
struct AnimationEvent;

namespace detail {

// Goes through the moments of a clip as its time passes, each once a round.
class MomentCursor {
public:
    // Starts to follow a clip at this time, in rounds. For the first clip, a moment at exactly this time is still to
    // come; when the clip replaces another one, that moment has passed already.
    void Follow(const AnimationClip& clip, double time);
    // Returns the next moment up to the time `upTo` and sets `at` to its time. Null when there is none.
    const AnimationEvent* Next(double upTo, double& at);

private:
    const AnimationClip* clip = nullptr;
    double round = 0;
    size_t index = 0;
};

// Calls the method of the moment on every component of the object that has it.
void CallMoment(GameObject& object, const AnimationEvent& moment);

}  // namespace detail

}  // namespace engine
