#include "content/SaveManager.h"

#include <algorithm>
#include <ctime>

#include "boot/LoadingTxt.h"
#include "catalogue/IGravityGun.h"
#include "content/CharacterEditor.h"
#include "content/KelvaryBuilder.h"
#include "content/SaveObject.h"
#include "content/SavePresetsManager.h"
#include "content/SavedLines.h"
#include "content/Spawner.h"
#include "content/StoredPicture.h"
#include "core/CustomGameplayTools.h"
#include "core/LoggerHelper.h"
#include "core/RecordFile.h"
#include "engine/anim/Animator.h"
#include "engine/base/World.h"
#include "engine/data/Base64.h"
#include "engine/physics/MovingFloor.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Renderer.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/Widgets.h"
#include "menu/CurrentGameData.h"
#include "player/Character.h"
#include "player/LocalPlayer.h"
#include "player/MessageOnTheScreen.h"
#include "player/ViewController.h"
#include "scene/PauseManager.h"
#include "services/AnalticsManager.h"
#include "world/BuildingComponent.h"
#include "world/HutSite.h"
#include "world/LooseThing.h"
#include "world/MapScenes.h"
#include "world/ToolMarks.h"

namespace game {

using Ombrevo::Kestrune::Character;

void SaveManager::AwakeSingleton() {
    for (const char* folder : {"Saves", "Characters", "ForExport", "Weapons", "Kelvary"})
        Files::MakeFolder(Files::Root() / folder);
}

// --- Files ---

Files::Path SaveManager::GetPathByType(SaveType type) {
    if (type == SaveType::BonesAdjustment) return CharacterEditor::SavePath();
    static constexpr const char* folders[] = {"Characters", "Weapons", "Kelvary"};
    return Files::Root() / folders[int(type)];
}

Files::Path SaveManager::GetPathByType(ServerSaveTypes type) {
    return Files::Root() / (type == ServerSaveTypes::KelvarySave ? "Kelvary" : "Saves");
}

std::string SaveManager::NormalizeName(const Files::Path& folder, const std::string& fileName) {
    // The text after a full stop belongs to the name. Such names get no number: the player is asked instead.
    if (fileName.find('.') != fileName.npos) return fileName;
    int highest = -1;
    for (const Files::Path& file : Files::List(folder)) {
        const std::string name = file.stem().string();
        if (!name.starts_with(fileName)) continue;
        const std::string_view rest = std::string_view(name).substr(fileName.size());
        if (rest.empty()) {
            highest = std::max(highest, 0);
        } else if (rest.size() > 2 && rest.size() < 11 && rest.front() == '(' && rest.back() == ')') {
            // Longer numbers don't come from this game.
            const std::string_view digits = rest.substr(1, rest.size() - 2);
            if (std::ranges::all_of(digits, [](char c) { return c >= '0' && c <= '9'; }))
                highest = std::max(highest, std::stoi(std::string(digits)));
        }
    }
    return highest < 0 ? fileName : fileName + "(" + std::to_string(highest + 1) + ")";
}

std::vector<Files::Path> SaveManager::GetFilesWithName(std::string searchName, const Files::Path& targetDirectory) {
    if (!Files::Exists(targetDirectory)) {
        Log::Warning("Target directory not found: " + targetDirectory.string());
        return {};
    }
    std::ranges::transform(searchName, searchName.begin(), [](uint8_t letter) { return std::tolower(letter); });
    std::vector<Files::Path> files = Files::List(targetDirectory);
    std::erase_if(files,
                  [&](const Files::Path& file) { return file.stem().string().find(searchName) == std::string::npos; });
    return files;
}

int SaveManager::GetFilesCount(const Files::Path& path) { return int(Files::List(path).size()); }

std::string SaveManager::Now() {
    const std::time_t time = std::time(nullptr);
    std::tm parts{};
    gmtime_r(&time, &parts);
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%SZ", &parts);
    return text;
}

void SaveManager::AddRewardToJson(const std::string& name) {
    RecordFile::Change<UnlockedRewards>(Files::Root() / "Rewards", [&](UnlockedRewards& rewards) {
        const bool isNew = std::ranges::count(rewards.names, name) == 0;
        if (isNew) rewards.names.push_back(name);
        return isNew;
    });
}

// --- Saving ---

void SaveManager::TypePresetName() {
    if (auto* pause = PauseManager::Instance()) pause->PauseApplication();
    if (nameInputField) nameInputField->SetText("");
    OpenCanvasGroup(nameInput, true);
}

void SaveManager::DiscardSaving() {
    if (auto* pause = PauseManager::Instance()) pause->PlayApplication();
    OpenCanvasGroup(nameInput, false);
}

// Puts back a part of a building that the player has just taken out: it would be missing in the save.
static void PutBackPartInHand() {
    const LocalPlayer* player = LocalPlayer::Instance();
    IGravityGun* gun = player ? player->GravityGun() : nullptr;
    if (gun && gun->currentBuildingComponent && gun->currentBuildingComponent->WasTakenOut())
        gun->SwitchBuildingMode(false);
}

game::SaveData SaveManager::TakeRecord() const {
    PutBackPartInHand();
    game::SaveData record;
    record.mapName = CustomGameplayTools::GetActiveSceneName();
    record.date = Now();
    if (const auto player = Character::Instance()) {
        record.characterPos = player->transform.Position();
        record.characterRot = player->transform.Rotation();
        if (player->characterAnimator) record.characterAnimRot = player->characterAnimator->transform.LocalRotation();
    }
    const ViewController* view = ViewController::Instance();
    if (const auto beside = view ? view->PlaceBesideVehicle() : std::nullopt) {
        record.characterPos = beside->position;
        record.characterRot = beside->rotation;
    }
    if (const auto marks = ToolMarks::Instance()) record.DrawingsSavedData.DrawingsData = marks->paint.DrawingsToSave();
    if (Saver* anchor = Saver::Instance()) {
        record.content_type = ServerSaveTypes::KelvarySave;
        record.kelvarySaver = anchor->Save();
        return record;
    }
    record.content_type = ServerSaveTypes::MapSave;
    for (const Ref<SaveObject>& object : *objectsToSave)
        if (auto saved = object ? object->SaveData() : std::nullopt) {
            if (std::ranges::count(record.DrawingsSavedData.DrawingsData, object->Id(), &DrawingData::On) > 0)
                saved->Number = object->Id();  // the paint on a character names it
            record.savedObjects.push_back(std::move(*saved));
        }
    SavedLines::Save(record.savedRopes, record.savedRails, nullptr);
    if (const auto* hut = FindComponent<HutSite>()) record.HutResources = hut->Resources();
    record.MovedCars = LooseThing::FindMovedCars();
    for (const MovingFloor* floor : FindComponents<MovingFloor>(true))
        record.Floors.push_back({floor->transform.Position(), floor->transform.Rotation()});
    return record;
}

// Hides a part that is still in the gravity gun's beam, so that it isn't in the picture. Returns what was hidden.
static std::vector<Renderer*> HidePlannedPart() {
    std::vector<Renderer*> hidden;
    const LocalPlayer* player = LocalPlayer::Instance();
    const IGravityGun* gun = player ? player->GravityGun() : nullptr;
    if (!gun || !gun->currentBuildingComponent) return hidden;
    for (Renderer* part : gun->currentBuildingComponent->gameObject.GetComponentsInChildren<Renderer>()) {
        if (!part->Enabled()) continue;
        part->SetEnabled(false);
        hidden.push_back(part);
    }
    return hidden;
}

Camera* SaveManager::FindEyes() {
    // In a vehicle the player's own camera stays where the player got in.
    const ViewController* view = ViewController::Instance();
    if (view && view->IsLocalVehicleViewActive() && view->currentCamera) return view->currentCamera.Get();
    const LocalPlayer* player = LocalPlayer::Instance();
    return player ? player->Eyes() : nullptr;
}

void SaveManager::SaveData(bool overwrite) {
    if (storing || (currentPresetsManager && currentPresetsManager->isOpeningOrClosing)) return;
    const bool composition = Saver::Instance() != nullptr;
    const std::string typed = nameInputField ? Files::PlainName(nameInputField->GetText()).value_or("") : "";
    const ServerSaveTypes type = composition ? ServerSaveTypes::KelvarySave : ServerSaveTypes::MapSave;
    const Files::Path folder = GetPathByType(type);
    const std::string name = NormalizeName(folder, !typed.empty() ? typed
                                                   : composition  ? defaultKelvaryFileName
                                                                  : defaultFileName);
    const std::string fileName = name + "." + defaultFileExt;
    const bool taken = Files::Exists(folder / fileName);
    if (taken && !overwrite) return OpenCanvasGroup(alreadyExist, true);
    OpenCanvasGroup(alreadyExist, false);
    AnalticsManager::Saves("Save");
    DiscardSaving();

    saveData = TakeRecord();
    saveData.presetName = name;
    if (Camera* eyes = FindEyes()) {
        const std::vector<Renderer*> planned = HidePlannedPart();
        saveData.imageData = TextureToString(TakeScreenshot(*eyes, screnshotSize, screnshotSize));
        for (Renderer* part : planned) part->SetEnabled(true);
    }
    Store(saveData, folder / fileName, taken);
}

// Writes the file in the background, as disks can be slow.
Task<> SaveManager::Store(game::SaveData record, Files::Path path, bool replaces) {
    storing = true;
    const std::string fileName = path.filename().string();
    const ServerSaveTypes type = record.content_type;
    const auto write = [path, record = std::move(record)] {  // returns an error text; may outlive this world
        std::string problem;
        Files::Write(path, PlainJson::Write(record), &problem);
        return problem;
    };
    const Task<std::string> work = InBackground(write);
    const std::string problem = co_await work;
    storing = false;
    if (!problem.empty()) {
        LoggerHelper::LogError(fileName + " cannot be stored: " + problem);
        if (auto* message = MessageOnTheScreen::Instance()) message->ShowMesage("It could not be saved.");
        co_return;
    }
    if (!currentPresetsManager) co_return;
    if (replaces) currentPresetsManager->ForgetPreset(fileName, type);
    currentPresetsManager->AddPresetToList(fileName, type);
}

// --- Loading ---

void SaveManager::LoadingLine(float fill) {
    if (!loadingLine) return;
    tween.Kill();
    tween = Tweens::Fill(*loadingLine, fill, Random().Range(0.5f, 1.0f)).OnComplete([this] {
        if (loadingLine->fillAmount >= 0.99f) OpenCanvasGroup(loadingScreen, false);
    });
}

void SaveManager::FinishLoading() {
    isLoading = false;
    spawner = {};
    StopRoutine(loadingDots);
    LoadingLine(1);
}

Routine SaveManager::LoadSavedContent(game::SaveData loadedData) {
    if (*isLoading) co_return;
    const std::string map = loadedData.SceneName();
    if (!MapScenes().contains(map)) {
        LoggerHelper::LogError("There is no map " + map);
        co_return;
    }
    isLoading = true;
    objectsToSave->clear();
    ropesToSave->clear();
    railsToSave->clear();
    spawner = {};
    if (loadTxt) loadingDots = StartRoutine(loadTxt->LoadTxt());
    if (loadingScrenshot) {
        const TextureRef picture = StringToTexture(loadedData.imageData);
        loadingScrenshot->sprite = picture ? MakeSprite(picture) : nullptr;
        loadingScrenshot->SetEnabled(picture != nullptr);
    }
    if (loadingLine) loadingLine->fillAmount = 0;
    LoadingLine(Random().Range(0.1f, 0.3f));
    OpenCanvasGroup(loadingScreen, true);
    co_await RealSeconds(0.3f);  // building the map holds up the frames: the screen must be covered by then
    CurrentGameData::SingleModType = SingleModType::Default;
    const auto scene = GetScenes().Load(map);
    scene->allowActivation = false;
    while (scene->Progress() < 0.9f) co_await NextFrame();
    GetScenes().Load("MainGameplay", SceneMode::Added);
    scene->allowActivation = true;
    StartRoutine(SpawnObjects(std::move(loadedData)));
}

Routine SaveManager::SpawnObjects(game::SaveData loadedData) {
    const double end = Time().RealNow() + 60;
    while (!spawner && Time().RealNow() < end) co_await NextFrame();
    LoadingLine(Random().Range(0.6f, 0.8f));
    if (spawner) {
        const Ref<Spawner> working = spawner;
        working->StartRoutine(working->SpawnObjects(std::move(loadedData)));
        while (working && spawner) co_await NextFrame();  // ends also when its scene is left meanwhile
    }
    FinishLoading();
}

// --- Pictures ---

TextureRef SaveManager::TakeScreenshot(Camera& camera, int width, int height) {
    const auto picture = std::make_shared<RenderTexture>(width, height);
    const RenderTextureRef before = std::exchange(camera.target, picture);
    camera.Draw();
    camera.target = before;
    return picture->Read();
}

std::string SaveManager::TextureToString(const TextureRef& texture) {
    if (texture) return ToBase64(texture->ToPng());
    LoggerHelper::LogError("Texture is null");
    return {};
}

ImageData SaveManager::GetImageDataFromSavedCharacter(const SavedCharacter& character) {
    return {character.imageData, character.defaultImageSize, character.imageScale, character.imageOffset};
}

TextureRef SaveManager::StringToTexture(const std::string& base64) {
    if (base64.empty()) LoggerHelper::LogError("Base64 string is empty or null");
    return StoredPicture(base64).texture;
}

void SaveManager::PositioningImage(Image& image, const ImageData& data, bool setRect) {
    const auto [picture, size] = StoredPicture(data.Data);
    if (!picture) return;
    image.sprite = MakeSprite(picture);
    if (!setRect) return;
    CanvasRect& rect = image.GetRect();
    const float width = rect.Size().x;
    // Records may come from other players, so their values are checked.
    constexpr float largest = 1e5f;
    const auto isSound = [](const Vector3& value) { return value.IsFinite() && value.Length() < largest; };
    const bool framed = width > 0 && data.DefaultImageSize > 0 && data.DefaultImageSize < largest;
    const float ratio = framed ? data.DefaultImageSize / width : 1;
    rect.SetSize(size / ratio);
    const bool scaled = data.ImageScale != Vector3::Zero && isSound(data.ImageScale);
    image.transform.SetLocalScale(scaled ? data.ImageScale : Vector3::One);
    rect.SetAnchoredPosition(isSound(data.ImageOffset) ? Vector2(data.ImageOffset.x, data.ImageOffset.y) / ratio
                                                       : Vector2());
}

void SaveManager::OpenCanvasGroup(const Ref<CanvasGroup>& group, bool open) {
    if (!group) return;
    Tweens::Kill(*group);
    group->interactable = open;  // a second press must not reach a panel that is closing
    if (open) group->gameObject.SetActive(true);
    const Ref<CanvasGroup> faded = group;
    Tweens::Fade(*group, open ? 1 : 0, 0.2f).OnComplete([faded, open] {
        if (faded && !open) faded->gameObject.SetActive(false);
    });
}

}  // namespace game
