/*
 * Lets a menu button open the mod editor in the way its typeOfMod asks for. Wake destroys the
 * button where the mode has roles, and the "vorlims" one on iOS too. Start hooks up the click and
 * hides the button if no editor is found.
 */
#include "menu/AddModButton.h"

#include "content/ModEditor.h"
#include "core/ModeRules.h"
#include "core/iOSManager.h"
#include "engine/base/World.h"
#include "engine/ui/Button.h"
#include "services/AnalticsManager.h"

namespace game {

ModEditor* AddModButton::Editor() {
    return ModEditor::Instance() ? ModEditor::Instance() : FindComponent<ModEditor>(true);
}

void AddModButton::Wake() {
    const bool refused = ModeRules::Current().HasRoles() || (iOSManager::IsIOS() && typeOfMod == "vorlims");
    if (refused) Destroy(gameObject);
}

void AddModButton::Start() {
    if (Button* button = GetComponent<Button>()) button->OnClick.Add(*this, &AddModButton::OnClick);
    if (!Editor()) gameObject.SetActive(false);
}

void AddModButton::OnClick() {
    ModEditor* editor = Editor();
    if (!editor) return;
    if (typeOfMod == "vorlims") {
        editor->ActivateVorlims();
        return;
    }
    // The exchange sets the flag as it reads it, so each button sends this event at most once.
    if (typeOfMod != "weapon" && !std::exchange(worked, true)) CloudAnalyticManager::TryTriggerEvent("add_an_enemy");
    editor->Activate(typeOfMod == "enemies", typeOfMod == "weapon");
}

}  // namespace game
