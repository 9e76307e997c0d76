#include "actors/FightSoundsManager.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"

namespace game {

void FightSoundsManager::PlayRandomSound() {
    if (audioSource && !fightSounds.empty()) audioSource->PlayOneShot(Random().Pick(fightSounds));
}

}  // namespace game
