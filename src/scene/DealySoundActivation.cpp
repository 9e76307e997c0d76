#include "scene/DealySoundActivation.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/Coroutine.h"
#include "player/LocalPlayer.h"

namespace game {

Routine DealySoundActivation::Wait() {
    while (!LocalPlayer::Instance()) co_await NextFrame();
    co_await Seconds(1);
    if (AudioSource* sound = GetComponentInChildren<AudioSource>(true)) sound->gameObject.SetActive(true);
}

}  // namespace game
