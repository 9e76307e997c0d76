#include "content/CloudWindow.h"

#include <algorithm>

#include "content/CloudManager.h"
#include "content/CoroutineRunner.h"
#include "content/SaveManager.h"
#include "content/SavePresetsManager.h"
#include "content/VeltroServer.h"
#include "core/Format.h"
#include "core/RecordFile.h"
#include "economy/CoinsManager.h"
#include "engine/base/Coroutine.h"
#include "menu/MainPanelManager.h"
#include "services/AnalticsManager.h"

namespace game {

namespace {

// The member of a saved file which tells that it was copied from a shared save.
struct SharedId {
    int64_t id = 0;

    RECORD_FIELDS(id)
};

}  // namespace

void CloudWindow::Wake() {
    instance = Ref<CloudWindow>(this);
    if (auto* manager = CloudManager::Instance()) {
        manager->OnContentLoaded.Add(*this, &CloudWindow::ShowNext);
        manager->OnContentFailed.Add(*this, &CloudWindow::ShowFailure);
    }
}

void CloudWindow::OnDestroy() {
    if (Instance() == this) instance = Ref<CloudWindow>();
}

void CloudWindow::OnEnable() {
    ReadAllPresets();
    AnalticsManager::Cloud("opened");
    Say("");
    auto* manager = CloudManager::Instance();
    if (!manager || !cloudObjects.empty()) return;
    loading->SetActive(true);
    loadMoreButon->gameObject.SetActive(false);
    if (manager->initialized)
        ShowNext();
    else
        manager->InitializeContent();
}

void CloudWindow::Close() {
    if (auto* panels = MainPanelManager::Instance())
        panels->OpenPreLastPanel();
    else
        gameObject.SetActive(false);
}

void CloudWindow::Say(const std::string& text) const {
    notice->SetText(cloudObjects.empty() ? text : "");
    message->SetText(cloudObjects.empty() ? "" : text);
}

// --- The list ---

void CloudWindow::LoadMoreContent() {
    auto* manager = CloudManager::Instance();
    if (!manager || filling.IsRunning()) return;
    Say("");
    loading->SetActive(true);
    loadMoreButon->gameObject.SetActive(false);
    if (lastI < manager->allContent.size())
        ShowNext();  // another window has downloaded these rows
    else
        manager->LoadContent();
}

void CloudWindow::ShowFailure() {
    loading->SetActive(false);
    loadMoreButon->gameObject.SetActive(!cloudObjects.empty());
    Say("The cloud can't be reached. Please try again later.");
}

void CloudWindow::ShowNext() {
    Say("");
    // The routine goes on while the window is hidden.
    if (!filling.IsRunning())
        filling = Veltro::Server::API::CoroutineRunner::Instance().StartRoutine(InstantiateCloudObjects());
}

Routine CloudWindow::InstantiateCloudObjects() {
    const Ref<CloudWindow> self(this);
    const Ref<CloudManager> manager(CloudManager::Instance());
    for (int i = 0; i < CloudManager::OneIterationLoad() && lastI < manager->allContent.size(); ++i) {
        InstantiateSingleCloudObject(manager->allContent[lastI++]);
        co_await EndOfFrame();
        if (!self || !manager) co_return;
    }
    loading->SetActive(false);
    loadMoreButon->gameObject.SetActive(lastI < manager->allContent.size() || manager->HasMore());
    if (cloudObjects.empty())
        Say("Nobody has shared anything yet");
    else if (const Ref<GameObject> shown = std::exchange(hint, {}))
        shown->SetActive(true);
    CheckAddedPresets();
}

void CloudWindow::InstantiateSingleCloudObject(const Veltro::Server::API::ContentInfoPreset& row) {
    auto& object = *Instantiate(*cloudObjectPrefab, cloudObjectsParent.Get()).GetComponent<CloudObject>();
    for (const auto& button : {object.addButton, object.addButtonForCoins})
        button->GetComponent<Button>()->OnClick.Add(object, &CloudObject::OnAddButtonClick);
    object.LoadData(row);
    cloudObjects.emplace_back(object);
}

void CloudWindow::ReadAllPresets() {
    savedIds.clear();
    for (const ServerSaveTypes type : {ServerSaveTypes::KelvarySave, ServerSaveTypes::MapSave})
        for (const Files::Path& file : Files::List(SaveManager::GetPathByType(type)))
            if (const auto save = RecordFile::Load<SharedId>(file)) savedIds.push_back(save->id);
    CheckAddedPresets();
}

void CloudWindow::CheckAddedPresets() const {
    for (const Ref<CloudObject>& object : cloudObjects)
        if (object) object->ShowAdded(std::ranges::count(savedIds, object->loadedData.id) > 0);
}

// --- Adding a shared save ---

Files::Path CloudWindow::CurrentSavePath() {
    if (currentSaveData.IsComposition()) currentSaveData.content_type = ServerSaveTypes::KelvarySave;
    return SaveManager::GetPathByType(currentSaveData.content_type);
}

Files::Path CloudWindow::FileFor(const std::string& name) {
    return CurrentSavePath() / (Files::PlainName(name).value_or("Shared") + "." + SaveManager::defaultFileExt);
}

void CloudWindow::AddPresetToGame(const CloudObject& cloudObject) {
    ReadAllPresets();  // another running game of this player may have added it
    if (std::ranges::count(savedIds, cloudObject.loadedData.id)) return;
    currentPrice = cloudObject.Price();
    currentSaveData = cloudObject.loadedData;
    TryToSaveCurrentData();
}

bool CloudWindow::CheckNameExists(const std::string& name) {
    if (!Files::Exists(FileFor(name))) return false;
    renameInput->SetText(name);
    thisNameAlreadyExists->SetActive(false);
    renamePanel->SetActive(true);
    return true;
}

void CloudWindow::Rename() {
    const auto typed = Files::PlainName(renameInput->GetText());
    if (!typed || Files::Exists(FileFor(*typed))) return thisNameAlreadyExists->SetActive(true);
    currentSaveData.presetName = *typed;
    TryToSaveCurrentData();
}

void CloudWindow::TryToSaveCurrentData() {
    if (!CheckNameExists(currentSaveData.presetName)) SaveCurrentData();
}

void CloudWindow::SaveCurrentData() {
    DiscardRename();
    const auto store = [&] { return WriteCurrentDataToJson() ? Storing::Done : Storing::Failed; };
    const Payment payment = CoinsManager::DecreaseCoins(currentPrice, store);
    if (payment == Payment::Failed) return Say("It could not be stored");
    if (payment == Payment::TooFewCoins)
        return Say(Format("You have {0} of {1} coins", *CoinsManager::coins, currentPrice));
    VeltroServer::DownloadContent(currentSaveData.id, {});
    ReadAllPresets();
    Say("Added to your saves");
    if (auto* saves = SavePresetsManager::Instance())
        saves->AddPresetToList(FileFor(currentSaveData.presetName).string(), currentSaveData.content_type);
    AnalticsManager::Cloud("save_added");
}

bool CloudWindow::WriteCurrentDataToJson() {
    const Files::Path file = FileFor(currentSaveData.presetName);
    currentSaveData.presetName = file.stem().string();
    currentSaveData.date = SaveManager::Now();  // the player's lists are sorted by it
    return RecordFile::Save(file, currentSaveData);
}

}  // namespace game
