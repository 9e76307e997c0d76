#pragma once

#include "world/Bomb.h"

namespace game {

// Counts down from the moment when it is placed: blinks and beeps, faster near the end, gives a long beep and explodes.
class Mine : public Bomb {
public:
    float secondsBeforeDetonation = 5;  // in whole seconds; with 1.5 or less it never goes off by itself
    Ref<GameObject> glowFx;
    Ref<AudioSource> beepSound;
    Ref<GameObject> longBeepSound;

protected:
    Routine StartUp() override;

private:
    Routine Blink();
    Routine LongBeep();

    bool longBeep = false;
};

}  // namespace game
