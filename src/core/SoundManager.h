#pragma once

#include "core/Singleton.h"

namespace game {

// Applies the player's volume setting to all sounds.
class SoundManager : public FirstSingleton<SoundManager> {
public:
    static constexpr const char* MainMixer = "Main";  // mixer group of the game's own sounds

    void AwakeSingleton() override;

private:
    void ApplyVolume();
};

}  // namespace game
