#include <algorithm>
#include <map>

#include "catalogue/MainKelvaryPanel.h"
#include "content/EditorKit.h"
#include "content/ModEditor.h"
#include "content/ModPanel.h"
#include "content/SaveManager.h"
#include "content/StoredPicture.h"
#include "core/LoggerHelper.h"
#include "core/RecordFile.h"
#include "core/TellPlayer.h"
#include "engine/anim/Tween.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Utf8.h"
#include "engine/platform/Platform.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "player/PanelWidgets.h"
#include "services/AnalticsManager.h"

namespace game {

static void ReportButton(std::string_view button) { AnalticsManager::ModEditor(button); }

// Whether a letter may be part of a name. Letters of all languages may; symbols and invisible letters may not.
static bool StaysInName(char32_t letter) {
    if (letter < 0x80)
        return std::isalnum(int(letter)) ||
               std::string_view("_ .,!?()\"-").find(char(letter)) != std::string_view::npos;
    static constexpr std::pair<char32_t, char32_t> signs[] = {
        {0x80, 0xa9},     {0xab, 0xb4},     {0xb6, 0xb9},     {0xbb, 0xbf},       {0xd7, 0xd7},
        {0xf7, 0xf7},     {0x2000, 0x20cf}, {0x2190, 0x2bff}, {0x3000, 0x3004},   {0xd800, 0xf8ff},
        {0xfe00, 0xfe6f}, {0xfeff, 0xfeff}, {0xfff0, 0xffff}, {0x1f000, 0x1faff}, {0xe0000, 0x10ffff}};
    return std::ranges::none_of(signs, [&](auto& range) { return letter >= range.first && letter <= range.second; });
}

std::string ModEditor::CleanString(const std::string& name) {
    std::string clean;
    for (size_t at = 0; at < name.size();) {
        const auto letter = NextLetter(name, at);
        if (!letter) break;
        if (StaysInName(*letter)) AppendLetter(clean, *letter);
    }
    const size_t first = clean.find_first_not_of(' ');
    return first == std::string::npos ? "" : clean.substr(first, clean.find_last_not_of(' ') - first + 1);
}

// --- Saving ---

void ModEditor::SaveCharacter() {
    if (!currentType) return;
    // A picture monster without a picture can't be stored, so the player isn't asked for a name: its frame asks for the
    // picture.
    if (IsKind("vorlims") && !(vorlimsPreview && vorlimsPreview->image && vorlimsPreview->image->texture)) {
        named = exporting = false;
        return;
    }
    if (!named) {
        if (inputNameTxt) inputNameTxt->SetText("");
        if (inputNameSaveBtnTxt) inputNameSaveBtnTxt->SetText(exporting ? "export" : "save");
        if (currentType->characterPivot)
            Tweens::RotateLocal(currentType->characterPivot->GetTransform(), Quaternion::Euler(defaultRotation), 0.2f)
                .RealTime();
        return FadePanel(inputName, true);
    }
    SavedCharacter& record = currentType->savedCharacter;
    if (!TakePicture(record)) {
        named = exporting = false;
        return;
    }
    const bool isWeapon = IsKind("weapon");
    const SaveType type = isWeapon ? SaveType::Weapon : SaveType::Characters;
    // Names must not begin with a dot, as such files are never listed.
    std::string name = Files::PlainName(CleanString(record.characterName)).value_or("");
    if (name.empty()) name = isWeapon ? defaultWeaponFileName : defaultFileName;
    record.characterName = SaveManager::NormalizeName(SaveManager::GetPathByType(type), name);
    record.isWeapon = isWeapon;
    if (isWeapon) {
        record.damage = weaponDamageSlider->Value();
        record.roundsPerMinute = weaponRatioSlider->Value();
    }
    record.date = SaveManager::Now();
    record.modType = IsKind("toilets")   ? GameObjectType::CompositeToilet
                     : IsKind("agents")  ? GameObjectType::CompositeAgent
                     : IsKind("vorlims") ? GameObjectType::CompositeVorlim
                                         : GameObjectType::None;
    const Files::Path folder = exporting ? Files::Root() / "ForExport" : SaveManager::GetPathByType(type);
    const Files::Path path = folder / (record.characterName + "." + SaveManager::defaultFileExt);
    if (Files::Exists(path)) {
        saveOverwrite = true;
        pathToDelete = path;
        return FadePanel(alreadyExists, true);
    }
    Store(path);
}

// Returns false if there is nothing to be seen. Then nothing is stored.
bool ModEditor::TakePicture(SavedCharacter& record) {
    constexpr int side = 256;  // pixels
    TextureRef picture;
    if (IsKind("vorlims")) {
        if (!vorlimsPreview || !vorlimsPreview->image) return false;
        picture = vorlimsPreview->image->texture;
        record.typeOfActor = int(TypeOfActor::Vorlims);
        record.imageOffset = vorlimsPreview->Place();
        record.imageScale = vorlimsPreview->transform.LocalScale();
        record.defaultImageSize = vorlimsPreview->defaultSize.x;
    } else {
        const bool ally = checkBoxAllie && checkBoxAllie->checkMark && checkBoxAllie->checkMark->ActiveSelf();
        if (!IsKind("weapon")) record.typeOfActor = int(ally ? TypeOfActor::Allias : TypeOfActor::Enemies);
        if (currentType->screenshotCamera)
            picture = SaveManager::TakeScreenshot(*currentType->screenshotCamera, side, side);
    }
    record.imageData = SaveManager::TextureToString(picture);
    return !record.imageData.empty();
}

// Writes the record into the file. If there was one before, it is replaced completely or not at all.
void ModEditor::Store(const Files::Path& path) {
    SavedCharacter& record = currentType->savedCharacter;
    if (!RecordFile::Save(path, record)) {
        named = exporting = false;
        return TellPlayer("It could not be saved");
    }
    ReportButton(IsKind("weapon") ? "Save weapon" : "Save Character");
    record.characterName.clear();
    named = false;
    if (exporting) {
        exporting = false;
        ExportFile(path);
    } else {
        ShowInCatalogue();
        OnSaved();
    }
    UpdateLibrary();
}

void ModEditor::ShowInCatalogue() const {
    MainKelvaryPanel* panel = MainKelvaryPanel::Instance();
    if (!panel) return;
    for (const SaveType type : {SaveType::Characters, SaveType::Weapon}) panel->LoadSavedObjects(type);
}

void ModEditor::SaveName() {
    if (!currentType) return;
    FadePanel(inputName, false);
    currentType->savedCharacter.characterName = inputNameTxt ? inputNameTxt->GetText() : "";
    named = true;
    SaveCharacter();
}

void ModEditor::DiscardName() {
    if (currentType) currentType->savedCharacter.characterName.clear();
    named = exporting = false;
    FadePanel(inputName, false);
}

void ModEditor::OverWrite() {
    FadePanel(alreadyExists, false);
    const bool import = std::exchange(importOverwrite, false), save = std::exchange(saveOverwrite, false);
    if (import && MoveFile(pathForImport, pathToDelete)) {
        ReportButton("Import Character");
        ShowInCatalogue();
    }
    if (save) Store(pathToDelete);
    OnOverwrite();
    UpdateLibrary();
}

// Forgets what the player was asked about, so that his next yes doesn't replace a file.
void ModEditor::AlreadyExistsDiscard() {
    FadePanel(alreadyExists, false);
    if (saveOverwrite && currentType) currentType->savedCharacter.characterName.clear();
    saveOverwrite = importOverwrite = named = exporting = false;
}

// --- The library ---

void ModEditor::SwitchLibrary(bool open) { FadePanel(modsLibrary, open); }

// Reads hundreds of characters in the background when the editor opens for the first time.
Routine ModEditor::OpenLibrary() {
    if (modPanels.empty()) characters.Read(Files::List(SaveManager::GetPathByType(SaveType::Characters)));
    while (characters.IsReading()) co_await NextFrame();
    UpdateLibrary();
}

// Shows the characters in the order of their files. Only those whose files have changed are read again.
void ModEditor::UpdateLibrary() {
    if (selectedPanel && selectedPanel->frame) selectedPanel->frame->SetActive(false);
    selectedPanel = {};
    if (deleteButton) deleteButton->SetActive(false);
    if (!modPanelPrefab || !vorlimPanelPrefab) return;
    std::map<Files::Path, Ref<ModPanel>> before;
    for (const Ref<ModPanel>& panel : std::exchange(modPanels, {})) before.emplace(panel->filePath, panel);
    for (const Files::Path& file : Files::List(SaveManager::GetPathByType(SaveType::Characters))) {
        if (characters.IsCurrent(file) && before.contains(file)) {
            modPanels.push_back(before.extract(file).mapped());
        } else if (auto record = characters.Load(file)) {
            const bool isVorlim = record->modType == GameObjectType::CompositeVorlim;
            GameObject& object = Instantiate(isVorlim ? *vorlimPanelPrefab : *modPanelPrefab,
                                             isVorlim ? vorlimPanelsParent.Get() : modPanelsParent.Get());
            object.name = file.stem().string();
            modPanels.emplace_back(object.GetComponent<ModPanel>());
            modPanels.back()->BuildPanel(file, std::move(*record));
        } else {
            continue;
        }
        modPanels.back()->transform.SetAsLastSibling();
    }
    for (const auto& [file, panel] : before) Destroy(panel->gameObject);
}

void ModEditor::Selectpanel(ModPanel& panel) {
    selectedPanel = Ref<ModPanel>(panel);
    if (deleteButton) deleteButton->SetActive(true);
    const auto [picture, whole] = StoredPicture(panel.loadedCharacter.imageData);
    if (!picture) return;
    SetVorlimPreviewTxture(picture);
    const float scale = panel.loadedCharacter.imageScale.x * whole.x / float(picture->Width());
    if (panel.loadedCharacter.modType != GameObjectType::CompositeVorlim || !std::isfinite(scale)) return;
    if (vorlimsSliderScaler) vorlimsSliderScaler->SetValue(scale);
}

void ModEditor::DeleteButtonClick() {
    if (!selectedPanel || !Files::Delete(selectedPanel->filePath)) return;
    OnDelete();
    UpdateLibrary();
}

// --- Import and export ---

void ModEditor::Import() { PickFile(); }

Task<> ModEditor::PickFile() {
    const Ref<ModEditor> self(this);
    const std::string picked = co_await Platform().pickers.PickFile(SaveManager::defaultFileExt);
    if (picked.empty())
        LoggerHelper::Log("Operation cancelled");
    else if (self)
        ImportFile(picked);
}

static void Refuse(const Files::Path& picked) {
    LoggerHelper::Log("Wrong Format");
    // The menu's own editor stores another kind of record.
    const bool ofMenu = Files::Read(picked).value_or("").find("\"RendererData\"") != std::string::npos;
    TellPlayer(picked.filename().string() +
               (ofMenu ? " was made under Fighters in the menu: import it there" : " is damaged, or not a character"));
}

void ModEditor::ImportFile(const Files::Path& picked) {
    const auto record = RecordFile::Load<SavedCharacter>(picked);
    const auto name = Files::PlainName(picked.filename().string());
    if (!record || record->characterName.empty() || !name) return Refuse(picked);
    const Files::Path target =
        SaveManager::GetPathByType(record->isWeapon ? SaveType::Weapon : SaveType::Characters) / *name;
    if (Files::Exists(target)) {
        importOverwrite = true;
        pathToDelete = target;
        pathForImport = picked;
        return FadePanel(alreadyExists, true);
    }
    if (!MoveFile(picked, target)) return;
    ShowInCatalogue();
    UpdateLibrary();
    ReportButton("Import Character");
}

// The file at `destination` is replaced only if the new one can be read.
bool ModEditor::MoveFile(const Files::Path& source, const Files::Path& destination) {
    auto record = RecordFile::Load<SavedCharacter>(source);
    if (!record || record->characterName.empty()) {
        Refuse(source);
        return false;
    }
    record->date = SaveManager::Now();
    if (!RecordFile::Save(destination, *record)) return false;
    Files::Delete(source);
    return true;
}

void ModEditor::Export() {
    exporting = true;
    SaveCharacter();
}

Task<> ModEditor::ExportFile(Files::Path path) {
    const Ref<ModEditor> self(this);
    const Task<bool> copy = Platform().pickers.Export(path.string());
    Files::Delete(path);
    co_await copy;
    if (self) UpdateLibrary();
    ReportButton("Export Character");
}

// --- The picture of a picture monster ---

void ModEditor::PickImageFromGallery(int maxSize) { PickPicture(maxSize); }

Task<> ModEditor::PickPicture(int maxSize) {
    const Ref<ModEditor> self(this);
    const std::string path = co_await Platform().pickers.PickPicture("");
    LoggerHelper::Log("Image path: " + path);
    if (self && !path.empty()) LoadPicture(path, maxSize);
}

void ModEditor::LoadPicture(const std::string& path, int maxSize) {
    if (TextureRef picture = EditorKit::LoadChosenPicture(path, maxSize)) SetVorlimPreviewTxture(picture);
}

void ModEditor::SetVorlimPreviewTxture(TextureRef texture) {
    if (!vorlimsPreview || !texture) return;
    vorlimsPreview->Initialize();
    vorlimsPreview->Show(std::move(texture));
    const float fit = vorlimsPreview->sizeOffset;
    if (vorlimsSliderScaler) {
        vorlimsSliderScaler->SetRange(fit, 3 * fit);
        vorlimsSliderScaler->SetValue(fit);
    }
    SetVorlimScale(fit);
    if (previewTxt) previewTxt->SetActive(false);
}

void ModEditor::SetVorlimScale(float value) {
    if (vorlimsPreview) vorlimsPreview->SetScale(value);
}

}  // namespace game
