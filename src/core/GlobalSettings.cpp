#include "core/GlobalSettings.h"

#include "engine/audio/Audio.h"
#include "engine/data/Preferences.h"
#include "engine/math/MathHelpers.h"

namespace game {

GlobalSettings::Values::Values()
    : lookSensitivity(Preferences().GetFloat("lookSensitivitySave", 0.2f)),
      mainVolume(Preferences().GetFloat("mainVolumeSave", 1)),
      vibration(Preferences().GetInt("vibrationSave", 1) == 1) {
    Audio().SetVolume(mainVolume);
}

void GlobalSettings::SetLookSensitivity(float value) {
    current->lookSensitivity = Math::Clamp01(value);
    Preferences().SetFloat("lookSensitivitySave", current->lookSensitivity);
    OnLookSensitivityChanged->Raise();
}

void GlobalSettings::SetMainVolume(float value) {
    current->mainVolume = Math::Clamp01(value);
    Preferences().SetFloat("mainVolumeSave", current->mainVolume);
    OnMainVolumeChanged->Raise();
}

void GlobalSettings::SetVibration(bool on) {
    current->vibration = on;
    Preferences().SetInt("vibrationSave", on ? 1 : 0);
    OnVibrationChanged->Raise();
}

}  // namespace game
