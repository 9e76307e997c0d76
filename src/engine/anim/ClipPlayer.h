#pragma once

#include <string_view>
#include <vector>

#include "engine/anim/AnimationClip.h"
#include "engine/base/Component.h"

namespace engine {

// Plays single clips on an object, without states. Use an Animator where movements follow from each other.
class ClipPlayer : public Component {
public:
    std::vector<AnimationClipRef> clips;  // the first is played when none is named
    bool playAtStart = true;
    bool realTime = false;

    // From the start; what played before fades out meanwhile. Answers the clip's length in seconds at this speed, 0
    // when there is no such clip.
    float Play(std::string_view clip = {}, float speed = 1, float fadeSeconds = 0);
    float Play(AnimationClipRef clip, float speed = 1, float fadeSeconds = 0);
    void Stop();
    bool IsPlaying(std::string_view clip = {}) const;
};

}  // namespace engine
