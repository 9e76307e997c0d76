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
    Ref<Text> saveName, message;  // the message slides in from outside
    Ref<SavePresetsManager> savePresetsManager;
    Ref<CanvasGroup> selectFrame;

    bool LoadData(const Files::Path& file);  // false when it cannot be read
    void LoadSave();                         // it was tapped
    void SwitchFrame(bool open) const;
    // Gives the file and what it holds another name. False when that is taken or is no name.
    bool Rename(const std::string& newName);
    bool IsTaken(const std::string& newName) const;
    void ShowMesage(const std::string& text);

    void Start() override;

private:
    Files::Path PlaceFor(const std::string& newName) const;

    Vector3 defaultDelta;  // where the message rests
    Tween sequence;
};

// The player's saved maps and compositions: he loads, renames, deletes, imports and exports them.
class SavePresetsManager : public SingletonHolder<SavePresetsManager> {
public:
    struct ButtonsTab {
        std::string tabName;
        Ref<GameObject> tab;
    };
    using Presets = std::vector<Ref<SavePreset>>;

    Presets presets, kelvaryPresets;  // maps and compositions, the oldest first
    bool kelvary = false;             // the compositions show
    Ref<SavePreset> selectedPresset;
    bool isOpeningOrClosing = false;

    Ref<Transform> presetsContent, kelvaryContent;
    Ref<GameObject> presetsPrefab;
    std::vector<Ref<Button>> buttonsForSelected;  // dim while nothing is selected
    Ref<GameObject> emptyNotice;                  // in place of the list
    Ref<ScrollView> scrollRect;
    Ref<CanvasGroup> canvasGroup;  // the whole screen
    Ref<Button> savesTabButton;
    Ref<CanvasGroup> savesTabButtonCanvasGroup, kelvaryTabButtonCanvasGroup;
    Ref<Text> title;
    Ref<Transform> lightFx;  // shines up behind the list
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
    void DeletePreset(Ref<SavePreset> preset);  // with its file
    void ForgetPreset(const std::string& fileName, ServerSaveTypes type);
    void ClickLoad();
    void Export();
    void Import();
    // Takes in a file that was picked. Answers whether it is a save.
    bool ImportFile(const Files::Path& picked);
    void AskForName();
    void RenameSelected();
    void DiscardRename();

    // --- Sharing (SavePresetsManager.Cloud.cpp) ---
    // The question for another name under which the selected one can be shared.
    struct NameIsNotAvailable {
        Ref<GameObject> tab, checkSpinner;
        Ref<GameObject> nameIsNotAvailable, nameIsTooLong, nameIsNotOnlyInLatin;  // what is wrong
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
    void Start() override;
    void OnDestroy() override;

private:
    Presets& Current() { return kelvary ? kelvaryPresets : presets; }
    Routine FillList(ServerSaveTypes type);
    SavePreset* AddPreset(const std::string& file, ServerSaveTypes type);
    void SelectNewest();
    static void UpdateCatalogue();
    void ShowSelected();
    Routine ScrollToSelected();
    bool Remove(const Ref<SavePreset>& preset);
    Task<> ExportFile(Files::Path path, Ref<SavePreset> preset);
    Task<> PickFile();
    bool RenameTo(const std::string& name);  // the selected one
    void CheckName(const std::string& name);
    void Upload();

    Presets unopened;       // of both kinds: what can't be read shows with its name alone
    double nextDelete = 0;  // real seconds
};

}  // namespace game
