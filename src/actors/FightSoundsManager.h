#pragma once

#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"

namespace game {

// The sounds of an actor's blows or steps.
class FightSoundsManager : public Component {
public:
    std::vector<AudioClipRef> fightSounds;
    Ref<AudioSource> audioSource;

    void PlayRandomSound();

    void Start() override { transform.SetLocalPosition({}); }
};

}  // namespace game
