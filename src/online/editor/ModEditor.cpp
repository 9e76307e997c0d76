#include "online/editor/ModEditor.h"

#include <algorithm>

#include "core/TellPlayer.h"
#include "online/editor/ModEditorModules.h"

namespace game::TarnwickOnline {

// --- The popup for a name ---

void ModEditor_SavePopup::Show(std::function<void(const std::string& name)> callback, const std::string& text) {
    OnClickSave = std::move(callback);
    if (_saveNameField) _saveNameField->SetText(text);
    gameObject.SetActive(true);
}

void ModEditor_SavePopup::Save() {
    const std::string name = _saveNameField ? _saveNameField->GetText() : "";
    if (name.find_first_not_of(" \t\r\n") == std::string::npos) return TellPlayer("It needs a name");
    if (OnClickSave) OnClickSave(name);
    Hide();
}

// Replaces spaces, and slashes that would lead to another folder, by underscores.
std::string ModEditor::FileName(std::string name) {
    std::ranges::replace_if(
        name, [](char letter) { return letter == ' ' || letter == '/' || letter == '\\'; }, '_');
    if (name.starts_with('.')) name.front() = '_';  // files with such names are never listed
    return Files::PlainName(name).value_or("_");
}

std::string ModEditor::FreeName(const std::string& name, const Files::Path& folder, const char* extension) {
    std::string free = name;
    for (int number = 1; number < 1000 && Files::Exists(folder / (FileName(free) + extension)); ++number)
        free = name + "(" + std::to_string(number) + ")";
    return free;
}

// --- The window ---

void ModEditor::Show(TabType tab) {
    SetTab(int(tab));
    if (_window) _window->SetActive(true);
    if (!SelectedModule) return;
    SelectedModule->ResetView();
    SelectedModule->Show();
}

void ModEditor::Hide() {
    if (_window) _window->SetActive(false);
    if (SelectedModule) SelectedModule->Hide();
}

void ModEditor::SetTab(int id) {
    if (SelectedModule && id != int(SelectedTab)) {
        SelectedModule->ResetView();
        SelectedModule->Hide();
    }
    SelectedTab = TabType(id);
    if (SelectedTab == TabType::Vorlims)
        SelectedModule = Modules.Vorlims;
    else if (SelectedTab == TabType::Enemies || SelectedTab == TabType::Allies)
        SelectedModule = Modules.EnemiesAllies;
    if (SelectedModule) SelectedModule->Show();
    for (int i = 0; i < int(_tabs.size()); ++i) {
        const TabPreset& tab = _tabs[i];
        const bool chosen = i == id;
        if (tab.ButtonHolder) tab.ButtonHolder->color = chosen ? Color(0.6588235f, 0.3647059f, 1) : Color::White;
        if (tab.ArrowIcon) tab.ArrowIcon->SetActive(chosen);
        if (tab.Alpha) tab.Alpha->alpha = chosen ? 1 : 0.4f;
        if (chosen && tab.FeatureAlert) tab.FeatureAlert->SetViewed();
    }
}

}  // namespace game::TarnwickOnline
