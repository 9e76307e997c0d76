/*
 * Ties a control to one setting of the profile by its key. A change goes through ApplySetting into
 * the profile, and is saved and applied as the window's switches say. What Start or the last
 * SaveValue found is kept in saved, for Revert.
 */
#include "online/session/settings/bl_SingleSettingsControl.h"

#include "online/session/bl_RuntimeSettingsProfile.h"
#include "online/session/settings/bl_RuntimeSettings.h"

namespace game::TarnwickOnline {

void bl_SingleSettingsControl::Start() {
    saved = Current();
    Load();
}

Value bl_SingleSettingsControl::Current() const {
    return bl_RuntimeSettingsProfile::Current().GetSettingOf(SettingKeyName);
}

void bl_SingleSettingsControl::ApplySetting(const Value& value) {
    const auto window = bl_RuntimeSettings::Instance();
    // Set first, because SaveValue reads the value back from the profile.
    bl_RuntimeSettingsProfile::Current().SetSettingOf(SettingKeyName, value, false);
    if (window && window->autoSaveSettings) SaveValue();
    if (window && window->applySettingsOnChange) window->ApplySettings();
}

void bl_SingleSettingsControl::SaveValue() {
    saved = Current();
    bl_RuntimeSettingsProfile::Current().SetSettingOf(SettingKeyName, saved, true);
}

// Shows the old value again but does not apply it; RevertAll does that once for all controls.
void bl_SingleSettingsControl::Revert() {
    bl_RuntimeSettingsProfile::Current().SetSettingOf(SettingKeyName, saved, true);
    Load();
}

}  // namespace game::TarnwickOnline
