#include "world/Mine.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/Coroutine.h"
#include "engine/base/World.h"

namespace game {

static constexpr float longBeepLength = 1.5f;  // seconds

static void Show(const Ref<GameObject>& object, bool on) {
    if (object) object->SetActive(on);
}

Routine Mine::StartUp() {
    const float untilLongBeep = secondsBeforeDetonation - longBeepLength;
    float second = 0, blink = 0;
    for (int seconds = 0; float(seconds) < untilLongBeep;) {
        second += Time().Delta();
        blink += Time().Delta();
        if (blink >= (float(seconds) < 0.7f * untilLongBeep ? 1 : 0.3f)) {
            blink = 0;
            StartRoutine(Blink());
        }
        if (second >= 1) {
            second -= 1;
            ++seconds;
        }
        if (float(seconds) >= untilLongBeep) StartRoutine(LongBeep());
        co_await NextFrame();
    }
}

Routine Mine::Blink() {
    Show(glowFx, true);
    if (!longBeep && beepSound) beepSound->PlayOneShot(beepSound->clip);
    co_await Seconds(0.2f);
    if (!longBeep) Show(glowFx, false);
}

Routine Mine::LongBeep() {
    longBeep = true;
    Show(longBeepSound, true);
    Show(glowFx, true);
    co_await Seconds(longBeepLength);
    GoOff(transform.Forward());
}

}  // namespace game
