#pragma once

#include <string_view>
#include <vector>

#include "engine/anim/AnimatedParts.h"
#include "engine/anim/AnimationModule.h"
#include "engine/anim/MomentCursor.h"
#include "engine/base/Component.h"

namespace engine {

// Plays single clips on a thing, without states. A clip that ends leaves the thing as it is then. People, and movements
// that follow from each other, need an Animator.
class ClipPlayer : public Component, private Animated {
public:
    std::vector<AnimationClipRef> clips;  // the first is played when none is named
    bool playWhenEnabled = false;
    bool realTime = false;

    // Plays a clip from its start; what played before fades out meanwhile. Returns how many seconds the clip takes at
    // this speed, 0 when there is no such clip.
    float Play(std::string_view clip = {}, float speed = 1, float fadeSeconds = 0);
    float Play(const AnimationClipRef& clip, float speed = 1, float fadeSeconds = 0);
    void Stop() { playing.clear(); }
    bool IsPlaying(std::string_view clip = {}) const;

    void OnEnable() override;
    void OnDisable() override;

private:
    struct Playing {
        AnimationClipRef clip;
        float speed;
        double fade;      // seconds
        double time = 0;  // in lengths of the clip: 1 is the end of its first round
        double faded = 0;
        detail::MomentCursor moments{};
    };
    void AnimateFrame() override;

    std::vector<Playing> playing;  // the last is the current one
    detail::AnimatedParts parts;
};

}  // namespace engine
