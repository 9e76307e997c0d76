#include "online/session/settings/bl_SingleSettingsSlider.h"

#include <cmath>

#include "core/Format.h"

namespace game::TarnwickOnline {

void bl_SingleSettingsSlider::Start() {
    bl_SingleSettingsControl::Start();
    slider->OnValueChanged.Add(*this, &bl_SingleSettingsSlider::OnChange);
}

void bl_SingleSettingsSlider::Load() {
    Show(Current().To<float>().value_or(0));
    slider->SetSilently(currentValue);
}

void bl_SingleSettingsSlider::OnChange(float value) {
    Show(value);
    ApplySetting(value);
}

void bl_SingleSettingsSlider::Show(float value) {
    currentValue = value;
    if (valueText) valueText->SetText(Format(valueFormat, int(std::lround(value * displayMultiplier))));
}

}  // namespace game::TarnwickOnline
