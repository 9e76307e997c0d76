#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Static.h"
#include "engine/base/Value.h"

namespace game::TarnwickOnline {

// Settings of how the game looks and feels to this device's player: each has a name and a default, and is saved on this
// device. Those of the screen count everywhere (see ScreenSettings), the others in matches. Volume and look sensitivity
// are in GlobalSettings.
class bl_RuntimeSettingsProfile {
public:
    enum class ValueType { Float, String, Bool, Integer };

    struct SettingValue {
        std::string Name;
        ValueType valueType = ValueType::Float;
        std::string Value;  // the default, later what was set last; "1" is true
        bool hasBeenModified = false;

        engine::Value GetValue() const;
        void SetSettingValue(const engine::Value& value, bool save);
        void SaveValue();
        std::string Key() const;  // name of the stored preference
    };
    std::vector<SettingValue> settingValues;

    static bl_RuntimeSettingsProfile& Current() { return *current; }
    bl_RuntimeSettingsProfile();

    // An unknown name gives a value of no kind.
    Value GetSettingOf(std::string_view name);
    template <class T> T Get(std::string_view name, T otherwise = {}) {
        return GetSettingOf(name).To<T>().value_or(otherwise);
    }
    // A value that is not saved counts until the game ends.
    void SetSettingOf(std::string_view name, const Value& value, bool save);
    bool HasSettingDefinedFor(std::string_view name) { return Find(name) != nullptr; }
    bool HasChosen(std::string_view name);  // the player has set it, now or in an earlier game
    void SaveSettings();
    void DeleteSavedSettings();
    // Tells all parts of the game that use the settings.
    void ApplySettings(bool raiseEvent);

private:
    SettingValue* Find(std::string_view name);

    static inline Static<bl_RuntimeSettingsProfile> current;
};

}  // namespace game::TarnwickOnline
