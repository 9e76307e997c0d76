#pragma once

#include "core/Singleton.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"

namespace game {

class AnomalySwitcher;
class FogSwitcherSettings;

// Where the player changes his settings; in a map also day and fog.
class SettingsPanel : public NewestSingleton<SettingsPanel> {
public:
    Ref<GameObject> _content;
    Ref<Slider> _lookSensitivity, _mainVolume;
    Ref<Toggle> _vibration;
    Ref<AnomalySwitcher> _dayTimeSwitcher;
    Ref<FogSwitcherSettings> _fogSwitcherSettings;
    Ref<GameObject> _weatherSettings;  // holds both switches
    bool _hideOnStart = false;

    void Show();
    void Hide();
    void LookSesitivityValueChanged(float value);
    void MainVolumeValueChanged(float value);
    void VibrationOn();
    void VibrationOff();
    bool IsNight() const;
    // Whether an anomaly is on because of a switch here. Answers false for those that have none.
    bool TryGetValueForAnomaly(std::string_view anomaly, bool& value) const;

    void Start() override;
};

}  // namespace game
