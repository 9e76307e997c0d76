#include "menu/SettingsPanel.h"

#include "core/GlobalSettings.h"
#include "engine/base/Scenes.h"
#include "modes/MapRules.h"
#include "player/FogSwitcherSettings.h"
#include "world/AnomalySwitcher.h"

namespace game {

void SettingsPanel::Start() {
    if (_weatherSettings) {
        const bool foggy = MapRules::OfOpenMap().fogSwitch;
        if (_fogSwitcherSettings) {
            _fogSwitcherSettings->gameObject.SetActive(foggy);
            if (foggy) _fogSwitcherSettings->Initialize();
        }
        _weatherSettings->SetActive(true);
        if (_dayTimeSwitcher) _dayTimeSwitcher->Initialize();
    }
    if (_lookSensitivity) {
        _lookSensitivity->SetSilently(GlobalSettings::LookSensitivity());
        _lookSensitivity->OnValueChanged.Add(*this, &SettingsPanel::LookSesitivityValueChanged);
    }
    if (_mainVolume) {
        _mainVolume->SetSilently(GlobalSettings::MainVolume());
        _mainVolume->OnValueChanged.Add(*this, &SettingsPanel::MainVolumeValueChanged);
    }
    if (_vibration) {
        _vibration->SetSilently(GlobalSettings::Vibration());
        _vibration->OnValueChanged.Add(*this, [this](bool on) { on ? VibrationOn() : VibrationOff(); });
    }
    if (_hideOnStart) Hide();
}

void SettingsPanel::Show() {
    if (_content && !_content->ActiveSelf()) _content->SetActive(true);
}

void SettingsPanel::Hide() {
    if (_content && _content->ActiveSelf()) _content->SetActive(false);
}

void SettingsPanel::LookSesitivityValueChanged(float value) { GlobalSettings::SetLookSensitivity(value); }
void SettingsPanel::MainVolumeValueChanged(float value) { GlobalSettings::SetMainVolume(value); }
void SettingsPanel::VibrationOn() { GlobalSettings::SetVibration(true); }
void SettingsPanel::VibrationOff() { GlobalSettings::SetVibration(false); }

bool SettingsPanel::IsNight() const { return AnomalySwitcher::GetValue(GetScenes().Active().Name()); }

bool SettingsPanel::TryGetValueForAnomaly(std::string_view anomaly, bool& value) const {
    value = anomaly == AnomalySwitcher::configOn && IsNight();
    return anomaly == AnomalySwitcher::configOn;
}

}  // namespace game
