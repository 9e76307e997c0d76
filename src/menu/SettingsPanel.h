#pragma once

#include "core/Singleton.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"

namespace game {

class AnomalySwitcher;
class FogSwitcherSettings;

// The panel in which the player changes his settings; in a map it also switches night and fog.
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
    // Returns whether a switch of this panel controls the anomaly. If so, `value` tells whether that switch is on.
    bool TryGetValueForAnomaly(std::string_view anomaly, bool& value) const;

    void Start() override;
};

}  // namespace game
