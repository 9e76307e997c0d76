#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/data/Files.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "menu/NewFeatureAlert.h"

namespace game::TarnwickOnline {

class ModEditorModule_EnemiesAllies;
class ModEditorModule_Vorlims;

// A page of the editor.
class ModEditorModuleCore : public Component {
public:
    virtual void Show() { gameObject.SetActive(true); }
    virtual void Hide() { gameObject.SetActive(false); }
    virtual void ResetView() {}
};

// Asks the player for a name.
class ModEditor_SavePopup : public Component {
public:
    Ref<InputField> _saveNameField;
    std::function<void(const std::string& name)> OnClickSave;

    void Show(std::function<void(const std::string& name)> callback, const std::string& text = "");
    void Hide() { gameObject.SetActive(false); }
    void Save();
};

// The window in which the player makes picture monsters, enemies and allies for the online game while he is in no room.
// It is kept when the scene changes.
class ModEditor : public FirstSingleton<ModEditor> {
public:
    enum class TabType { Vorlims, Enemies, Allies, Ships };
    struct TabPreset {
        Ref<Image> ButtonHolder;
        Ref<GameObject> ArrowIcon;  // shown while the tab is chosen
        Ref<CanvasGroup> Alpha;
        Ref<QuorvantCOnline::Interface::NewFeatureAlert::NewFeatureAlert> FeatureAlert;

        bool Selected() const { return ArrowIcon && ArrowIcon->ActiveSelf(); }
    };

    struct {
        Ref<ModEditorModule_Vorlims> Vorlims;
        Ref<ModEditorModule_EnemiesAllies> EnemiesAllies;
    } Modules;
    struct {
        Ref<ModEditor_SavePopup> Save;
    } Popups;
    Ref<GameObject> _window;
    std::vector<TabPreset> _tabs;  // by TabType

    TabType SelectedTab = TabType::Enemies;
    Ref<ModEditorModuleCore> SelectedModule;

    // Raised when the files of the player's characters, or of his picture monsters, may have changed.
    static inline Static<Event<>> OnCharactersChanged, OnVorlimsChanged;

    // Makes the window, which is closed at first. Call it only while there is none.
    static ModEditor& Make();

    void Show(TabType tab = TabType::Enemies);
    void Hide();
    void SetTab(int id);

    // Keys of things for which the player has watched an ad since the game was started. Nothing uses them at present.
    void AddToWatchedAdList(const std::string& key) { _watchedAdsList.insert(key); }
    bool IsInWatchedAdList(const std::string& key) const { return _watchedAdsList.contains(key); }

    // Returns a safe name for the file of something that the player called `name`.
    static std::string FileName(std::string name);
    // Returns the name with a number if the folder has a file of this name already, which must stay.
    static std::string FreeName(const std::string& name, const Files::Path& folder, const char* extension);

private:
    std::set<std::string> _watchedAdsList;
};

// Button of the main menu that opens the editor.
class ModEditorButton : public Component {
public:
    void Start() override;
};

}  // namespace game::TarnwickOnline
