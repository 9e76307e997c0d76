#include "core/SoundManager.h"

#include "core/GlobalSettings.h"
#include "engine/audio/Audio.h"

namespace game {

void SoundManager::AwakeSingleton() {
    GlobalSettings::OnMainVolumeChanged->Add(*this, &SoundManager::ApplyVolume);
    ApplyVolume();
}

void SoundManager::ApplyVolume() { Audio().SetVolume(GlobalSettings::MainVolume()); }

}  // namespace game
