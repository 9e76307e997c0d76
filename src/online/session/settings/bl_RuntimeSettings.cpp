/*
 * Switches between the windows of the settings, and applies or reverts the settings as a whole.
 * The values themselves lie in the profile and in the single controls.
 */
#include "online/session/settings/bl_RuntimeSettings.h"

#include "online/session/bl_RuntimeSettingsProfile.h"
#include "online/session/settings/bl_SingleSettingsControl.h"

namespace game::TarnwickOnline {

void bl_RuntimeSettings::ChangeWindow(int index) {
    // currentWindow begins at -1, so the first call from Start gets through even for window 0.
    if (index < 0 || index >= int(windows.size()) || index == currentWindow) return;
    currentWindow = index;
    for (int i = 0; i < int(windows.size()); ++i) {
        const WindowInfo& each = windows[size_t(i)];
        if (each.window) each.window->SetActive(i == index);
        if (each.button) each.button->SetInteractable(i != index);
    }
    if (titleText) titleText->SetText(windows[size_t(index)].title);
}

void bl_RuntimeSettings::ApplySettings() { bl_RuntimeSettingsProfile::Current().ApplySettings(true); }

void bl_RuntimeSettings::RevertAll() {
    // Asks for inactive objects too, since the controls of closed windows must also be reverted.
    // Revert does not apply anything, so one ApplySettings follows for all.
    for (auto* control : gameObject.GetComponentsInChildren<bl_SingleSettingsControl>(true)) control->Revert();
    ApplySettings();
}

}  // namespace game::TarnwickOnline
