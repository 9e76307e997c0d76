#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"

namespace game::TarnwickOnline {

// Throws players who step on it into the air. The landing does not hurt.
class bl_JumpPlatform : public Component {
public:
    float JumpForce = 14;  // metres a second
    AudioClipRef JumpSound;

    void OnTriggerEnter(Collider& other) override;
};

}  // namespace game::TarnwickOnline
