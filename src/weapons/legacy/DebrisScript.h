#pragma once

#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A piece of something broken: rattles where it lands and shrinks away in the end.
class DebrisScript : public Component {
public:
    std::vector<AudioClipRef> debrisSounds;
    float loudSpeed = 2;             // metres a second at which a contact is heard
    float minTime = 5, maxTime = 8;  // seconds until it goes

    void Start() override;
    void OnCollisionEnter(const Collision& collision) override;

private:
    Routine Vanish();
};

}  // namespace game::Ombrevo::Kestrune::Legacy
