#include "vehicles/RidingSound.h"

#include <cmath>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"

namespace game {

void RidingSound::Begin(AudioSource& source) {
    source.volume = 0;
    source.loop = true;
    source.Play();
}

void RidingSound::Follow(AudioSource& source, float speed, float fullSpeed, bool ridden) const {
    const float part = Math::Clamp01(std::abs(speed) / std::max(fullSpeed, 1.0f));
    const bool moves = ridden && std::abs(speed) > moveThreshold;
    source.volume = Math::MoveTowards(source.volume, part, fadeSpeed * Time().Delta());
    source.pitch = Math::Lerp(minPitch, maxPitch, part);
    if (source.volume <= 0.001f && !moves)
        source.Pause();
    else if (!source.IsPlaying())
        source.Unpause();
}

}  // namespace game
