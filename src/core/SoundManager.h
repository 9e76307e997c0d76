#pragma once

#include "engine/base/Component.h"
#include "engine/base/Static.h"

namespace game {

// Applies the player's volume to everything that sounds.
class SoundManager : public Component {
public:
    static constexpr const char* MainMixer = "Main";  // the group of the game's own sounds

    void Wake() override;

private:
    void ApplyVolume();
    static inline Static<Ref<SoundManager>> instance;
};

}  // namespace game
