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
    // Times are in rounds. A moment at the very start counts; when another clip takes over in the middle, a moment at
    // this time has passed with the old one.
    void Follow(const AnimationClip& clip, double time);
    // The next moment up to a time, with its own time; null when there is none.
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
