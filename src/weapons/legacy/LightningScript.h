#pragma once

// No scene of the game has this component.

#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A thunderstorm. From time to time its light flashes a few times, and thunder follows.
class LightningScript : public Component {
public:
    float minWait = 6, maxWait = 20;  // seconds between two flashes
    float minThunderDelay = 0.4f, maxThunderDelay = 3;
    float intensity = 2;
    std::vector<AudioClipRef> thunderSounds;

    void OnEnable() override;
    void OnDisable() override;

private:
    Routine Storm();
};

}  // namespace game::Ombrevo::Kestrune::Legacy
