#pragma once

#include <optional>
#include <string>
#include <vector>

#include "content/SaveRecords.h"
#include "core/Singleton.h"
#include "engine/anim/Tween.h"
#include "engine/base/Routine.h"
#include "engine/base/Task.h"
#include "engine/data/Files.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace game {

class ConnectServerScreen;
class SavePresetsManager;
namespace Veltro::Server::API {
enum class NameCheckStatus;
}

// A saved map or composition in the list, with its picture and name.
class SavePreset : public Component {
public:
    SaveData loadedData;
    Files::Path path;
    std::string fileName, date;
    Ref<Image> image;
    Ref<Text> saveName, message;  // the message slides in from outside of the preset
    Ref<SavePresetsManager> savePresetsManager;
    Ref<CanvasGroup> selectFrame;

    bool LoadData(const Files::Path& file);  // returns false if the file can't be read
    void LoadSave();                         // called when the player taps it
    void SwitchFrame(bool open) const;
    // Renames the file and the save in it. Returns false if the name is taken or can't be one.
    bool Rename(const std::string& newName);
    bool IsTaken(const std::string& newName) const;
    void ShowMesage(const std::string& text);

    void Start() override;

private:
    Files::Path PlaceFor(const std::string& newName) const;

    Vector3 defaultDelta;  // where the message is while it is hidden
    Tween sequence;
};

// The list of the player's saved maps and compositions. He can load, rename, delete, import and export them.
class SavePresetsManager : public SingletonHolder<SavePresetsManager> {
public:
    struct ButtonsTab {
        std::string tabName;
        Ref<GameObject> tab;
    };
    using Presets = std::vector<Ref<SavePreset>>;

    Presets presets, kelvaryPresets;  // maps and compositions, each with the oldest first
    bool kelvary = false;             // the list shows the compositions
    Ref<SavePreset> selectedPresset;
    bool isOpeningOrClosing = false;

    Ref<Transform> presetsContent, kelvaryContent;
    Ref<GameObject> presetsPrefab;
    std::vector<Ref<Button>> buttonsForSelected;  // dim while nothing is selected
    Ref<GameObject> emptyNotice;                  // shown instead of an empty list
    Ref<ScrollView> scrollRect;
    Ref<CanvasGroup> canvasGroup;  // the whole screen
    Ref<Button> savesTabButton;
    Ref<CanvasGroup> savesTabButtonCanvasGroup, kelvaryTabButtonCanvasGroup;
    Ref<Text> title;
    Ref<Transform> lightFx;  // a light that shines up behind the list
    std::vector<ButtonsTab> tabs;
    Ref<GameObject> renamePanel;
    Ref<InputField> renameField;
    Ref<Text> renameMessage;

    void Open(bool open);
    void OpenTab(const std::string& tabName);
    // Adds a file, by its name in the folder of its kind or by its path, and selects it.
    void AddPresetToList(const std::string& file, ServerSaveTypes type);
    void SetSelectedPresset(SavePreset* preset);
    void DeleteSelectedPreset();
    void DeletePreset(Ref<SavePreset> preset);  // also deletes the preset's file
    void ForgetPreset(const std::string& fileName, ServerSaveTypes type);
    void ClickLoad();
    void Export();
    void Import();
    // Moves a file that the player has picked to his own saves. Returns false if that failed; the player is told.
    bool ImportFile(const Files::Path& picked);
    void AskForName();
    void RenameSelected();
    void DiscardRename();

    // --- Sharing (SavePresetsManager.Cloud.cpp) ---
    // The question for another name, if the selected save can't be shared under its own.
    struct NameIsNotAvailable {
        Ref<GameObject> tab, checkSpinner;
        // One for each thing that can be wrong with the name.
        Ref<GameObject> nameIsNotAvailable, nameIsTooLong, nameIsNotOnlyInLatin;
        Ref<InputField> inputField;
        Ref<Text> messageText;
    };
    NameIsNotAvailable nameIsNotAvailableStuff;
    Ref<ConnectServerScreen> uploadingStuff;
    void OpenCloud();
    void ExportToCloudStart();
    void CheckNameInInputField();
    void OnNameChecked(const std::vector<Veltro::Server::API::NameCheckStatus>& statuses);
    void OnExportingCloudResult(const std::optional<std::string>& result);
    void OnFinishCloudExport(bool success);

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    Presets& Current() { return kelvary ? kelvaryPresets : presets; }
    Routine FillList(ServerSaveTypes type);
    SavePreset* AddPreset(const std::string& file, ServerSaveTypes type);
    void SelectNewest();
    void ShowWhetherEmpty();
    static void UpdateCatalogue();
    void ShowSelected();
    Routine ScrollToSelected();
    void Remove(Ref<SavePreset> preset);
    Task<> ExportFile(Files::Path path, Ref<SavePreset> preset);
    Task<> PickFile();
    bool RenameTo(const std::string& name);  // renames the selected save
    void CheckName(const std::string& name);
    void Upload();

    Presets unopened;       // files of both kinds that can't be read; only their names are shown
    double nextDelete = 0;  // real time before which nothing can be deleted
};

}  // namespace game
