#include "content/SavePresetsManager.h"

#include <algorithm>
#include <utility>

#include "boot/ScenesBundlesLoader.h"
#include "catalogue/MainKelvaryPanel.h"
#include "content/ConnectServerScreen.h"
#include "content/KelvaryBuilder.h"
#include "content/SaveManager.h"
#include "content/SaveReader.h"
#include "core/LoggerHelper.h"
#include "core/RecordFile.h"
#include "core/TellPlayer.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Widgets.h"
#include "player/iOSSaves.h"
#include "services/AnalticsManager.h"
#include "world/MapScenes.h"

namespace game {

// --- One preset ---

void SavePreset::Start() {
    if (!message) return;
    // The message has no place before its canvas was laid out.
    if (Canvas* canvas = message->GetRect().GetCanvas()) canvas->Rebuild();
    defaultDelta = message->transform.LocalPosition();
}

bool SavePreset::LoadData(const Files::Path& file) {
    auto record = RecordFile::Load<SaveData>(file);
    if (record && record->mapName.empty() && record->presetName.empty()) {
        LoggerHelper::LogError(file.filename().string() + " is no saved map");
        return false;
    }
    if (!record) return false;
    loadedData = std::move(*record);
    path = file;
    fileName = file.filename().string();
    date = loadedData.date;
    if (image && !loadedData.imageData.empty())
        if (const TextureRef picture = SaveManager::StringToTexture(loadedData.imageData))
            image->sprite = MakeSprite(picture);
    constexpr size_t longest = 255;  // bytes, like the longest name of a file
    if (saveName) saveName->SetText(AsTyped(loadedData.presetName.substr(0, longest)));
    return true;
}

void SavePreset::LoadSave() {
    if (!savePresetsManager) savePresetsManager = GetComponentInParent<SavePresetsManager>(true);
    if (savePresetsManager) savePresetsManager->SetSelectedPresset(this);
}

void SavePreset::SwitchFrame(bool open) const { SaveManager::OpenCanvasGroup(selectFrame, open); }

Files::Path SavePreset::PlaceFor(const std::string& newName) const {
    return path.parent_path() / (Files::PlainName(newName).value_or("") + "." + SaveManager::defaultFileExt);
}

bool SavePreset::IsTaken(const std::string& newName) const { return Files::Exists(PlaceFor(newName)); }

bool SavePreset::Rename(const std::string& newName) {
    const auto plain = Files::PlainName(newName);
    if (!plain || IsTaken(newName)) return false;
    const Files::Path target = PlaceFor(newName);
    LoadData(path);  // another game of this player may have saved it again
    SaveData renamed = loadedData;
    renamed.presetName = *plain;
    if (!RecordFile::Save(target, renamed)) return false;
    Files::Delete(path);
    return LoadData(target);
}

void SavePreset::ShowMesage(const std::string& text) {
    if (!message) return;
    message->SetText(text);
    sequence.Kill();
    sequence = Tweens::Sequence()
                   .Append(Tweens::MoveLocal(message->transform, Vector3::Zero, 1).Ease(Ease::Linear))
                   .Delay(5)
                   .Append(Tweens::MoveLocal(message->transform, defaultDelta, 1).Ease(Ease::Linear))
                   .RealTime();
}

// --- The screen ---

void SavePresetsManager::Wake() {
    instance = Ref<SavePresetsManager>(this);
    if (auto* saves = SaveManager::Instance()) saves->currentPresetsManager = Ref<SavePresetsManager>(this);
}

void SavePresetsManager::OnDestroy() {
    if (Instance() == this) instance = Ref<SavePresetsManager>();
}

// Adds the files that the list lacks, one a frame, as hundreds take seconds. The oldest come first, so that the presets
// that the player already sees stay where they are. The newest is selected at the end, unless the player has selected
// another one meanwhile, or has scrolled to look for one.
Routine SavePresetsManager::FillList(ServerSaveTypes type) {
    std::vector<Files::Path> files = Files::List(SaveManager::GetPathByType(type));
    std::ranges::stable_sort(files, {}, [](const Files::Path& file) {
        std::error_code error;
        return std::filesystem::last_write_time(file, error);
    });
    const auto place = [this] { return scrollRect ? scrollRect->content->AnchoredPosition() : Vector2(); };
    const Vector2 begun = place();
    bool added = false;
    for (const Files::Path& file : files) {
        if (std::ranges::any_of(unopened, [&](const Ref<SavePreset>& each) { return each->path == file; })) continue;
        if (added) co_await NextFrame();
        added = AddPreset(file.string(), type) != nullptr;
        if (added) ShowWhetherEmpty();
    }
    if (!selectedPresset && place() == begun && (type == ServerSaveTypes::KelvarySave) == kelvary) SelectNewest();
}

Routine SavePresetsManager::ScrollToSelected() {
    co_await NextFrame();  // a new preset has no place before
    if (selectedPresset && scrollRect) scrollRect->Show(*selectedPresset->GetComponent<CanvasRect>());
}

void SavePresetsManager::OnEnable() {
    if (lightFx) {
        Tweens::Kill(*lightFx);
        lightFx->SetLocalScale(Vector3::Zero);
        Tweens::Scale(*lightFx, 1, 1).RealTime();
    }
    const bool composing = Saver::Instance() != nullptr;
    if (savesTabButton) savesTabButton->SetInteractable(!composing);
    // Tries damaged files again: the player may have replaced them, or was still copying them.
    for (const Ref<SavePreset>& each : std::exchange(unopened, {})) Destroy(each->gameObject);
    OpenTab(composing ? "kelvary" : "saves");
}

// The questions for a name must not wait until the window opens again, as another preset is selected then.
void SavePresetsManager::OnDisable() {
    for (const Ref<GameObject>& question : {renamePanel, nameIsNotAvailableStuff.tab})
        if (question && question->ActiveSelf()) return DiscardRename();
}

void SavePresetsManager::Open(bool open) {
    isOpeningOrClosing = true;
    if (open) gameObject.SetActive(true);
    canvasGroup->interactable = open;
    Tweens::Kill(*canvasGroup);
    Tweens::Fade(*canvasGroup, open ? 1 : 0, 0.5f).OnComplete([this, open] {
        isOpeningOrClosing = false;
        if (!open) gameObject.SetActive(false);
    });
}

void SavePresetsManager::OpenTab(const std::string& tabName) {
    kelvary = tabName == "kelvary";
    kelvaryContent->gameObject.SetActive(kelvary);
    presetsContent->gameObject.SetActive(!kelvary);
    for (const ButtonsTab& tab : tabs)
        if (tab.tab) tab.tab->SetActive(tab.tabName == tabName);
    if (title) title->SetText(kelvary ? "Kelvary content" : "SAVE PRESETS");
    if (savesTabButtonCanvasGroup) savesTabButtonCanvasGroup->alpha = kelvary ? 0.5f : 1;
    if (kelvaryTabButtonCanvasGroup) kelvaryTabButtonCanvasGroup->alpha = kelvary ? 1 : 0.5f;
    SetSelectedPresset(nullptr);
    for (const auto type : {ServerSaveTypes::MapSave, ServerSaveTypes::KelvarySave}) StartRoutine(FillList(type));
}

void SavePresetsManager::AddPresetToList(const std::string& file, ServerSaveTypes type) {
    SavePreset* preset = AddPreset(file, type);
    if (preset && (type == ServerSaveTypes::KelvarySave) == kelvary) SetSelectedPresset(preset);
    if (type == ServerSaveTypes::KelvarySave) UpdateCatalogue();
}

// Updates the catalogue, which shows the compositions of the folder.
void SavePresetsManager::UpdateCatalogue() {
    if (auto panel = MainKelvaryPanel::Instance()) panel->UpdateCharacterList();
}

// Returns null if the file is in the list already, or is no save.
SavePreset* SavePresetsManager::AddPreset(const std::string& file, ServerSaveTypes type) {
    const bool composition = type == ServerSaveTypes::KelvarySave;
    Presets& list = composition ? kelvaryPresets : presets;
    const Files::Path given(file), path = given.has_parent_path() ? given : SaveManager::GetPathByType(type) / given;
    if (std::ranges::any_of(list, [&](const auto& each) { return each && each->path == path; })) return nullptr;
    std::erase_if(unopened, [&](const Ref<SavePreset>& each) {  // the file may have been written again since
        if (each->path != path) return false;
        Destroy(each->gameObject);
        return true;
    });
    Transform* content = (composition ? kelvaryContent : presetsContent).Get();
    auto* preset = Instantiate(*presetsPrefab, content).GetComponent<SavePreset>();
    preset->savePresetsManager = Ref<SavePresetsManager>(this);
    if (!preset->LoadData(path)) {
        if (Files::Exists(path)) {
            preset->path = path;
            preset->saveName->SetText(AsTyped(path.stem().string() + " can't be opened"));
            preset->image->gameObject.SetActive(false);
            preset->GetComponent<Button>()->SetInteractable(false);
            unopened.emplace_back(preset);
        } else {
            Destroy(preset->gameObject);
        }
        return nullptr;
    }
    if (auto* button = preset->GetComponent<Button>()) button->OnClick.Add(*preset, &SavePreset::LoadSave);
    list.emplace_back(preset);
    std::ranges::stable_sort(list, {}, [](const Ref<SavePreset>& each) { return each->date; });
    for (size_t i = 0; i < list.size(); ++i) list[i]->transform.SetSiblingIndex(int(i));
    return preset;
}

void SavePresetsManager::SetSelectedPresset(SavePreset* preset) {
    iOSSaves::SetLastGameType(Map::GameType::Editor);
    if (selectedPresset) selectedPresset->SwitchFrame(false);
    if (preset) preset->SwitchFrame(true);
    selectedPresset = preset ? Ref<SavePreset>(preset) : Ref<SavePreset>();
    for (const Ref<Button>& button : buttonsForSelected)
        if (button) button->SetInteractable(preset != nullptr);
    ShowWhetherEmpty();
    ShowSelected();
}

void SavePresetsManager::ShowWhetherEmpty() {
    const auto folder = SaveManager::GetPathByType(kelvary ? ServerSaveTypes::KelvarySave : ServerSaveTypes::MapSave);
    const bool any = !Current().empty() || std::ranges::any_of(unopened, [&](const Ref<SavePreset>& each) {
        return each->path.parent_path() == folder;
    });
    if (emptyNotice) emptyNotice->SetActive(!any);
}

void SavePresetsManager::SelectNewest() { SetSelectedPresset(Current().empty() ? nullptr : Current().back().Get()); }

void SavePresetsManager::ShowSelected() {
    if (gameObject.ActiveInHierarchy()) StartRoutine(ScrollToSelected());
}

// --- Deleting ---

// Selects the preset that takes the place of the removed one: a player who deletes old ones stays among them, and a
// press too many doesn't delete his newest.
void SavePresetsManager::Remove(Ref<SavePreset> preset) {
    Presets& list = std::ranges::count(presets, preset) ? presets : kelvaryPresets;
    const auto next = list.erase(std::ranges::find(list, preset));
    if (selectedPresset == preset)
        SetSelectedPresset(next != list.end() ? next->Get() : list.empty() ? nullptr : list.back().Get());
    Destroy(preset->gameObject);
}

void SavePresetsManager::DeleteSelectedPreset() {
    // Ignores the second click of a double click, which would delete the preset that is selected next.
    if (!selectedPresset || Time().RealNow() < nextDelete) return;
    nextDelete = Time().RealNow() + 0.5;
    AnalticsManager::Saves("Delete");
    DeletePreset(selectedPresset);
}

void SavePresetsManager::DeletePreset(Ref<SavePreset> preset) {
    if (!preset) return;
    const Files::Path file = preset->path;
    Remove(preset);
    Files::Delete(file);
    if (file.parent_path() == SaveManager::GetPathByType(ServerSaveTypes::KelvarySave)) UpdateCatalogue();
}

void SavePresetsManager::ForgetPreset(const std::string& fileName, ServerSaveTypes type) {
    const Presets& list = type == ServerSaveTypes::KelvarySave ? kelvaryPresets : presets;
    const auto found = std::ranges::find_if(list, [&](const auto& each) { return each && each->fileName == fileName; });
    if (found != list.end()) Remove(*found);
}

// --- Loading ---

void SavePresetsManager::ClickLoad() {
    if (!selectedPresset) return;
    selectedPresset->LoadData(selectedPresset->path);  // another game of this player may have saved it again
    const std::string scene = selectedPresset->loadedData.SceneName();
    if (!MapScenes().contains(scene)) return selectedPresset->ShowMesage("This game doesn't have that map");
    std::string pack;
    auto* packs = ScenesBundlesLoader::Instance();
    if (packs && packs->IsSceneIsBundle(scene, pack) && !pack.empty() && !packs->IsBundleDownloaded(pack)) {
        if (!packs->IsDownloading) packs->StartDownloading();
        LoggerHelper::Log("[LoadGame] Trying to connect to map: " + scene + " StartDownloading map");
        return;
    }
    AnalticsManager::Saves("Load");
    if (auto* saves = SaveManager::Instance())
        saves->StartRoutine(saves->LoadSavedContent(selectedPresset->loadedData));
}

// --- Renaming ---

void SavePresetsManager::AskForName() {
    if (!selectedPresset || !renamePanel) return;
    renameField->SetText(selectedPresset->loadedData.presetName);
    renameMessage->SetText("");
    renamePanel->SetActive(true);
}

void SavePresetsManager::DiscardRename() {
    if (renamePanel) renamePanel->SetActive(false);
    if (nameIsNotAvailableStuff.tab) nameIsNotAvailableStuff.tab->SetActive(false);
    if (uploadingStuff) uploadingStuff->Hide();
}

void SavePresetsManager::RenameSelected() {
    const std::string& name = renameField->GetText();
    if (!selectedPresset || RenameTo(name)) return DiscardRename();
    renameMessage->SetText(!Files::PlainName(name)          ? "A name needs at least one letter"
                           : selectedPresset->IsTaken(name) ? "A preset with the same name already exists"
                                                            : "The file can't be stored");
}

bool SavePresetsManager::RenameTo(const std::string& name) {
    if (!selectedPresset->Rename(name)) return false;
    ShowSelected();
    if (kelvary) UpdateCatalogue();
    return true;
}

// --- Import and export ---

void SavePresetsManager::Export() {
    if (!selectedPresset) return;
    AnalticsManager::Saves("Export");
    ExportFile(selectedPresset->path, selectedPresset);
}

Task<> SavePresetsManager::ExportFile(Files::Path path, Ref<SavePreset> preset) {
    const bool exported = co_await Platform().pickers.Export(path.string());
    if (exported && preset) preset->ShowMesage("Export successfully");
}

void SavePresetsManager::Import() { PickFile(); }

Task<> SavePresetsManager::PickFile() {
    const Ref<SavePresetsManager> self(this);
    const std::string picked = co_await Platform().pickers.PickFile(SaveManager::defaultFileExt);
    if (picked.empty())
        LoggerHelper::Log("Operation cancelled");
    else if (self)
        ImportFile(picked);
}

bool SavePresetsManager::ImportFile(const Files::Path& picked) {
    const std::string fileName = picked.filename().string();
    std::string problem;
    const auto text = Files::Read(picked, &problem);
    auto record = text ? SaveReader::Read(*text, &problem) : std::nullopt;
    if (!record || record->mapName.empty()) {
        LoggerHelper::Log("WrongFormat " + problem);
        TellPlayer(fileName + (problem == SaveReader::tooMuch ? " holds more than the game can show"
                                                              : " is damaged, or not a saved map"));
        return false;
    }
    const ServerSaveTypes type = record->IsComposition() ? ServerSaveTypes::KelvarySave : ServerSaveTypes::MapSave;
    const std::string name = Files::PlainName(picked.filename().string()).value_or("Import.json");
    const Files::Path target = SaveManager::GetPathByType(type) / name;
    if (Files::Exists(target)) {
        LoggerHelper::LogError("There is a file " + name + " already");
        TellPlayer("A preset with the same name already exists");
        return false;
    }
    record->date = SaveManager::Now();
    OpenTab(type == ServerSaveTypes::KelvarySave ? "kelvary" : "saves");
    if (!RecordFile::Save(target, *record)) return false;
    AnalticsManager::Saves("Import");
    AddPresetToList(name, type);
    const bool opens = selectedPresset && selectedPresset->path == target;
    if (opens) Files::Delete(picked);
    return opens;
}

}  // namespace game
