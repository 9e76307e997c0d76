#include "online/session/bl_RuntimeSettingsProfile.h"

#include <algorithm>
#include <charconv>

#include "core/CustomGameplayTools.h"
#include "engine/base/Log.h"
#include "engine/data/Preferences.h"
#include "engine/render/Graphics.h"
#include "menu/ScreenSettings.h"
#include "online/session/bl_EventHandler.h"

namespace game::TarnwickOnline {

// --- One setting ---

// The quality can also be changed by a button in vehicles, and is stored as a number under its own name.
static constexpr const char* sharedQuality = "Quality";

std::string bl_RuntimeSettingsProfile::SettingValue::Key() const {
    return Name == sharedQuality ? Name : "Kelvary.msetting." + Name;
}

engine::Value bl_RuntimeSettingsProfile::SettingValue::GetValue() const {
    std::string text = Name == sharedQuality ? std::to_string(Preferences().GetInt(Key(), Graphics().Quality()))
                                             : Preferences().GetText(Key(), Value);
    if (hasBeenModified) text = Value;
    const auto parse = [&](auto number) {
        const char* end = text.data() + text.size();
        const auto [stopped, error] = std::from_chars(text.data(), end, number);
        if (error == std::errc() && stopped == end) return number;
        Log::Warning("Can't parse the settings '" + Name + "' with the value: " + text);
        return decltype(number)();
    };
    switch (valueType) {
        case ValueType::Float: std::ranges::replace(text, ',', '.'); return parse(0.0f);
        case ValueType::Integer: return parse(0);
        case ValueType::Bool: return text == "1";
        default: return text;
    }
}

void bl_RuntimeSettingsProfile::SettingValue::SetSettingValue(const engine::Value& value, bool save) {
    const bool* isOn = value.If<bool>();
    Value = isOn ? std::string(*isOn ? "1" : "0") : CustomGameplayTools::ToText(value);
    hasBeenModified = true;
    if (save) SaveValue();
}

void bl_RuntimeSettingsProfile::SettingValue::SaveValue() {
    if (!hasBeenModified) return;
    if (Name == sharedQuality)
        Preferences().SetInt(Key(), GetValue().To<int>().value_or(0));
    else
        Preferences().SetText(Key(), Value);
    hasBeenModified = false;
}

// --- All of them ---

bl_RuntimeSettingsProfile::bl_RuntimeSettingsProfile() {
    using enum ValueType;
    settingValues = {
        {"Aim Sensitivity", Float, "0.6"},  // part of the usual sensitivity
        {"MouseH Invert", Bool, "0"},
        {"MouseV Invert", Bool, "0"},
        {"FOV", Float, "66"},  // degrees
        {"Weapon FOV", Float, "55"},
        {"Antialiasing", Integer, "4"},  // samples
        {"CrAberration", Bool, "0"},
        {"Bloom", Bool, "1"},
        {"SSAO", Bool, "1"},
        {"MotionBlur", Bool, "0"},
        // Settings of the screen
        {"Display Mode", Integer, "0"},  // 1: full screen; 0: in a window
        {"Resolution", String, "Default"},
        {sharedQuality, Integer, ""},
        {"Frame Rate", Integer, "0"},  // 0: as many as the screen shows
    };
}

bl_RuntimeSettingsProfile::SettingValue* bl_RuntimeSettingsProfile::Find(std::string_view name) {
    const auto found = std::ranges::find(settingValues, name, &SettingValue::Name);
    return found == settingValues.end() ? nullptr : &*found;
}

bool bl_RuntimeSettingsProfile::HasChosen(std::string_view name) {
    const SettingValue* setting = Find(name);
    return setting && (setting->hasBeenModified || Preferences().Has(setting->Key()));
}

static void WarnOfUnknown(std::string_view name) {
    Log::Warning("The setting " + std::string(name) +
                 " has not been defined in the current setting profile in GameData.");
}

Value bl_RuntimeSettingsProfile::GetSettingOf(std::string_view name) {
    if (const SettingValue* setting = Find(name)) return setting->GetValue();
    WarnOfUnknown(name);
    return {};
}

void bl_RuntimeSettingsProfile::SetSettingOf(std::string_view name, const Value& value, bool save) {
    if (SettingValue* setting = Find(name))
        setting->SetSettingValue(value, save);
    else
        WarnOfUnknown(name);
}

void bl_RuntimeSettingsProfile::SaveSettings() {
    for (SettingValue& setting : settingValues) setting.SaveValue();
}

void bl_RuntimeSettingsProfile::DeleteSavedSettings() {
    for (const SettingValue& setting : settingValues) Preferences().Delete(setting.Key());
}

void bl_RuntimeSettingsProfile::ApplySettings(bool raiseEvent) {
    ScreenSettings::Apply();
    bl_EventHandler::onEffectChange->Raise(Get<bool>("CrAberration"), Get<int>("Antialiasing") != 0, Get<bool>("Bloom"),
                                           Get<bool>("SSAO"), Get<bool>("MotionBlur"));
    if (raiseEvent) bl_EventHandler::onGameSettingsChange->Raise();
}

}  // namespace game::TarnwickOnline
