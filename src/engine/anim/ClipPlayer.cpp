/*
 * Keeps a list of clips from oldest to newest and, each frame, advances them all and lays each
 * over the mix of those before it by how far it has faded in. Clips that a newer one fully covers
 * are then dropped, and the events that were passed are called at the very end.
 */
#include "engine/anim/ClipPlayer.h"

#include <algorithm>
#include <cmath>

#include "engine/base/World.h"

namespace engine {

void ClipPlayer::OnEnable() {
    World::Current().Module<AnimationModule>().Add(*this);
    if (playWhenEnabled) Play();
}

// The list of clips is kept, so after enabling again they go on from where they were, unless
// playWhenEnabled starts the first one anew.
void ClipPlayer::OnDisable() { World::Current().Module<AnimationModule>().Remove(*this); }

float ClipPlayer::Play(std::string_view name, float speed, float fadeSeconds) {
    for (const AnimationClipRef& clip : clips)
        if (name.empty() || clip->name == name) return Play(clip, speed, fadeSeconds);
    return 0;
}

float ClipPlayer::Play(const AnimationClipRef& clip, float speed, float fadeSeconds) {
    if (!clip || speed <= 0) return 0;
    parts.Bind(clip, gameObject);
    // Without a fade the older clips go at once. With one, at most four remain: the oldest makes
    // room for the new one.
    if (fadeSeconds <= 0)
        playing.clear();
    else if (playing.size() > 3)
        playing.erase(playing.begin());
    // With nothing to fade from, the clip counts in full from its first frame.
    playing.push_back({clip, speed, playing.empty() ? 0 : fadeSeconds});
    return clip->length / speed;
}

bool ClipPlayer::IsPlaying(std::string_view name) const {
    return !playing.empty() && (name.empty() || playing.back().clip->name == name);
}

void ClipPlayer::AnimateFrame() {
    if (playing.empty()) return;
    const float seconds = realTime ? Time().RealDelta() : Time().Delta();
    std::vector<AnimationEvent> passed;  // called last: they may play something else
    detail::AnimationMix mix = parts.EmptyMix();
    for (Playing& each : playing) {
        const AnimationClip& clip = *each.clip;
        each.moments.Follow(clip, each.time);
        // Time counts in clip lengths: 0.5 s at speed 2 in a clip of 4 s adds 0.25.
        each.time += seconds * each.speed / clip.length;
        double at;
        while (const AnimationEvent* moment = each.moments.Next(each.time, at)) passed.push_back(*moment);

        each.faded += seconds;
        const double time = clip.loops ? each.time - std::floor(each.time) : std::min(each.time, 1.0);
        mix.Fade(parts.Sample(clip, float(time), nullptr),
                 each.fade > 0 ? float(std::min(each.faded / each.fade, 1.0)) : 1);
    }
    parts.Apply(mix, gameObject, [](const std::string&, float) {});

    const auto ended = [](const Playing& each) { return !each.clip->loops && each.time >= 1; };
    const auto full =
        std::find_if(playing.rbegin(), playing.rend(), [](auto& each) { return each.faded >= each.fade; });
    // The reverse iterator's base lies one past its clip, hence the - 1. If A and B have faded in
    // and C has not, only A is erased.
    if (full != playing.rend()) playing.erase(playing.begin(), full.base() - 1);
    if (ended(playing.back())) playing.clear();
    for (const AnimationEvent& moment : passed) detail::CallMoment(gameObject, moment);
}

}  // namespace engine
