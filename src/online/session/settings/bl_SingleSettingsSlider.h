#pragma once

#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "online/session/settings/bl_SingleSettingsControl.h"

namespace game::TarnwickOnline {

// A slider for a setting that is a number.
class bl_SingleSettingsSlider : public bl_SingleSettingsControl {
public:
    Ref<Slider> slider;
    Ref<Text> valueText;
    std::string valueFormat = "{0}";
    float displayMultiplier = 1;  // 100 shows a share in percent
    float currentValue = 0;

    void Load() override;
    void Start() override;

private:
    void OnChange(float value);
    void Show(float value);
};

}  // namespace game::TarnwickOnline
