#pragma once

#include <string>
#include <vector>

#include "content/CloudObject.h"
#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/data/Files.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"

namespace game {

// Lists the saves that players share, page by page, and copies the chosen one to the player's own saves.
class CloudWindow : public SingletonHolder<CloudWindow> {
public:
    Ref<GameObject> loading, cloudObjectPrefab, renamePanel, thisNameAlreadyExists;
    Ref<Transform> cloudObjectsParent;
    Ref<Button> loadMoreButon;
    Ref<InputField> renameInput;
    Ref<GameObject> hint;       // shown with the first rows, until the player has seen it once
    Ref<Text> notice, message;  // the first is shown in place of an empty list, the second below the list

    std::vector<Ref<CloudObject>> cloudObjects;
    SaveData currentSaveData;  // the save that the player is adding
    int currentPrice = 0;      // price of that save in coins

    void LoadMoreContent();
    void Close();
    void Say(const std::string& text) const;

    void AddPresetToGame(const CloudObject& cloudObject);
    void Rename();  // to the name that the player has typed
    void DiscardRename() { renamePanel->SetActive(false); }
    // Returns whether the player has a save of this name. If so, he is asked for another one.
    bool CheckNameExists(const std::string& name);
    void ReadAllPresets();

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override { DiscardRename(); }
    void OnDestroy() override;

private:
    void ShowFailure();
    void ShowNext();
    Routine InstantiateCloudObjects();
    void InstantiateSingleCloudObject(const Veltro::Server::API::ContentInfoPreset& row);
    void CheckAddedPresets() const;
    Files::Path CurrentSavePath();  // the folder for currentSaveData
    Files::Path FileFor(const std::string& name);
    void TryToSaveCurrentData();
    void SaveCurrentData();
    bool WriteCurrentDataToJson();

    size_t lastI = 0;               // index of the next row to show
    std::vector<int64_t> savedIds;  // ids of shared saves that the player has already
    RoutineHandle filling;
};

}  // namespace game
