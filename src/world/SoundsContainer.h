#pragma once

#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"
#include "engine/base/World.h"

namespace game {

// Several sounds for the same thing, such as steps, so that it doesn't always sound the same.
class SoundsContainer : public Component {
public:
    std::vector<AudioClipRef> AudioClips;

    AudioClipRef GetRandomClip() const { return AudioClips.empty() ? nullptr : Random().Pick(AudioClips); }
};

}  // namespace game
