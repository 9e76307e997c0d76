#include <algorithm>

#include "content/EditorKit.h"
#include "core/LoggerHelper.h"
#include "core/RecordFile.h"
#include "core/TellPlayer.h"
#include "engine/platform/Platform.h"
#include "engine/render/SmallPicture.h"
#include "online/editor/ModEditorModules.h"

namespace game::TarnwickOnline {

static constexpr float middleScale = 0.5f;
static constexpr int itemsInRow = 4;
static constexpr int librarySide = 256;  // pixels

static void LogVorlims(const std::string& message) {
    LoggerHelper::Log("<color=green>MEditor >> " + message + "</color>");
}

// --- Pictures ---

float ModEditorModule_Vorlims::FaceScale(float value) {
    return 3 * (std::isfinite(value) ? std::clamp(value, 0.0f, 1.0f) : middleScale);
}

SpriteRef ModEditorModule_Vorlims::ConvertToSprite(TextureRef texture) {
    if (!texture) return nullptr;
    constexpr float side = 0.907f;  // metres of the shorter side, which fills the frame at half of the largest scale
    SpriteRef sprite = MakeSprite(std::move(texture));
    sprite->pixelsPerUnit = float(std::min(sprite->texture->Width(), sprite->texture->Height())) / side;
    return sprite;
}

// Hides what of the picture is beyond the frame at this scale, as on maps.
static void CropToFrame(Sprite& face, float scale) {
    const float wide = float(face.texture->Width()), high = float(face.texture->Height());
    const float side = std::min(wide, high) / std::max(scale / ModEditorModule_Vorlims::FaceScale(middleScale), 1.0f);
    face.part = {(1 - side / wide) / 2, (1 - side / high) / 2, side / wide, side / high};
}

SpriteRef ModEditorModule_Vorlims::LoadPNG(const Files::Path& path) {
    return Files::Exists(path) ? ConvertToSprite(EditorKit::LoadPicture(path.string(), MAX_IMAGE_SIZE)) : nullptr;
}

// Shows the picture of an item once it has been read in the background. Some players have whole photos in their
// library, which take a third of a second each.
static Task<> ShowStored(Ref<Image> item, Files::Path photo) {
    const auto reading = InBackground([photo] {
        const std::string bytes = Files::Read(photo).value_or("");
        return SmallPicture::FromBytes({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}, librarySide);
    });
    const SmallPicture picture = co_await reading;
    if (!item || !picture.texture) co_return;
    item->sprite = MakeSprite(picture.texture);
    item->SetEnabled(true);
}

// --- The view ---

void ModEditorModule_Vorlims::Show() {
    if (makePreviews) std::exchange(makePreviews, nullptr)();
    if (previewWorld) previewWorld->SetActive(true);
    ModEditorModuleCore::Show();
    const Files::Path folder = VORLIMS_SAVE_PATH();
    if (!std::filesystem::exists(folder) && Files::MakeFolder(folder))
        LogVorlims("Directory was created (" + folder.string() + ")");
    ResetView();
    RedrawLibrary();
}

void ModEditorModule_Vorlims::Hide() {
    if (previewWorld) previewWorld->SetActive(false);
    ModEditorModuleCore::Hide();
    EmptyLibrary();
    ResetView();
    (*ModEditor::OnVorlimsChanged)();
}

void ModEditorModule_Vorlims::ResetView() {
    _previewActive = false;
    _currentData.reset();
    if (_previewHolder) _previewHolder->sprite = nullptr;
    if (_previewView) _previewView->gameObject.SetActive(false);
    if (_previewDescription) _previewDescription->SetActive(true);
    for (const Ref<GameObject>& button : {_saveButton, _removeButton, _buttonsLine})
        if (button) button->SetActive(false);
    if (const ModEditor* editor = ModEditor::Instance(); editor && editor->Popups.Save) editor->Popups.Save->Hide();
    if (!_scaleSlider) return;
    _scaleSlider->SetValue(middleScale);
    _scaleSlider->SetInteractable(false);
}

void ModEditorModule_Vorlims::SetPreview(SpriteRef sprite, std::optional<VorlimData> data) {
    _currentData = std::move(data);
    if (_previewHolder) _previewHolder->sprite = std::move(sprite);
    if (_previewView) _previewView->gameObject.SetActive(true);
    if (_previewDescription) _previewDescription->SetActive(false);
    for (const Ref<GameObject>& button : {_saveButton, _buttonsLine})
        if (button) button->SetActive(true);
    if (_scaleSlider) {
        _scaleSlider->SetInteractable(true);
        _scaleSlider->SetValue(_currentData && std::isfinite(_currentData->Scale) ? _currentData->Scale : middleScale);
    }
    _previewActive = true;
}

void ModEditorModule_Vorlims::Update() {
    if (!_previewActive || !_previewHolder || !_scaleSlider) return;
    const float scale = FaceScale(_scaleSlider->Value());
    _previewHolder->transform.SetLocalScale(Vector3::One * scale);
    if (_previewHolder->sprite) CropToFrame(*_previewHolder->sprite, scale);
}

// --- Choosing a picture ---

void ModEditorModule_Vorlims::LoadImage() { PickImage(); }

static std::string NameOfAnswer(Permission answer) {
    return answer == Permission::Granted ? "Granted" : answer == Permission::Denied ? "Denied" : "ShouldAsk";
}

Task<> ModEditorModule_Vorlims::PickImage() {
    const Ref<ModEditorModule_Vorlims> self(this);
    Device& device = Platform().device;
    Permission answer = device.Check("pictures");
    LogVorlims("First check permissions: " + NameOfAnswer(answer));
    if (answer != Permission::Granted) {
        LogVorlims("Request permissions");
        co_await device.Request("pictures");
    }
    answer = device.Check("pictures");
    LogVorlims("Second check permissions: " + NameOfAnswer(answer));
    if (answer != Permission::Granted) {
        LogVorlims("Permissions denied!");
        co_return;
    }
    LogVorlims("Permissions granted!");
    const std::string path = co_await Platform().pickers.PickPicture("Select an image");
    if (path.empty()) {
        LogVorlims("Couldn't load file, path is empty!");
        co_return;
    }
    if (!self || !gameObject.ActiveInHierarchy()) co_return;
    const SpriteRef picture = ConvertToSprite(EditorKit::LoadChosenPicture(path, MAX_IMAGE_SIZE));
    if (!picture) co_return;
    if (_libraryItemsRootGroup) _libraryItemsRootGroup->SetAllOff();
    SetPreview(picture);
    LogVorlims("Image was loaded successful");
}

// --- Files ---

void ModEditorModule_Vorlims::OpenSavePopup() {
    const ModEditor* editor = ModEditor::Instance();
    if (!_previewActive || !editor || !editor->Popups.Save) return;
    editor->Popups.Save->Show([this](const std::string& name) { SaveVorlim(name); },
                              _currentData ? _currentData->Name : "");
}

void ModEditorModule_Vorlims::SaveVorlim(const std::string& name) {
    if (!_previewActive || !_previewHolder || !_previewHolder->sprite || !_scaleSlider) return;
    const auto png = _previewHolder->sprite->texture->ToPng();
    // Only a monster that was chosen in the library, and keeps its name, is replaced.
    const bool replaces = _currentData && _currentData->Name == name;
    const std::string own = replaces ? name : ModEditor::FreeName(name, VORLIMS_SAVE_PATH(), ".svorlim");
    const Files::Path path = VORLIMS_SAVE_PATH() / ModEditor::FileName(own);
    const VorlimData data{own, _scaleSlider->Value()};
    std::string problem;
    // The record is written last, so that the picture that it names always exists.
    if (!Files::Write(path.string() + ".png", {reinterpret_cast<const char*>(png.data()), png.size()}, &problem) ||
        !Files::Write(path.string() + ".svorlim", GeneralJson::Write(data), &problem)) {
        LoggerHelper::LogError(path.filename().string() + " cannot be stored: " + problem);
        return TellPlayer("It could not be saved");
    }
    LogVorlims("Vorlim saved (" + path.string());
    _currentData = data;  // saving it again under this name replaces it
    _currentFile = path.string() + ".svorlim";
    RedrawLibrary();
}

void ModEditorModule_Vorlims::EmptyLibrary() {
    if (!_libraryItemsRoot) return;
    const std::vector<Transform*> rows = _libraryItemsRoot->Children();
    for (Transform* row : rows) {
        row->gameObject.SetActive(false);
        Destroy(row->gameObject);
    }
}

void ModEditorModule_Vorlims::RedrawLibrary() {
    EmptyLibrary();
    const std::vector<Files::Path> files = Files::List(VORLIMS_SAVE_PATH(), ".svorlim");
    if (_libraryEmptyLabel) _libraryEmptyLabel->SetActive(files.empty());
    if (files.empty() || !_libraryItemsRoot || !rowPrefab || !itemPrefab || !emptyItemPrefab) return;
    LogVorlims("Vorlims found data count (" + std::to_string(files.size()) + ")");
    Transform* row = nullptr;
    int count = 0;
    for (const Files::Path& file : files) {
        LogVorlims("Load data (" + file.string() + ")");
        const auto data = RecordFile::Load<VorlimData, GeneralJson>(file);
        if (!data) continue;
        const Files::Path photo = Files::Path(file).replace_extension(".png");
        if (count++ % itemsInRow == 0) row = &Instantiate(*rowPrefab, _libraryItemsRoot.Get()).GetTransform();
        auto& item = *Instantiate(*itemPrefab, row).GetComponent<MEditor_VorlimItem>();
        item.gameObject.name = file.stem().string();
        item._nameLabel->SetText(AsTyped(data->Name));
        item._previewHolder->SetEnabled(false);
        ShowStored(item._previewHolder, photo);
        item._myToggle->SetGroup(_libraryItemsRootGroup.Get());
        item._myToggle->OnValueChanged.Add(*this, [this, data, photo, file](bool on) {
            if (on) SetPreview(LoadPNG(photo), data);
            if (on) _currentFile = file;
            CheckIfAnyItemSelected();
        });
    }
    for (; count % itemsInRow != 0; ++count) Instantiate(*emptyItemPrefab, row);
}

void ModEditorModule_Vorlims::CheckIfAnyItemSelected() {
    const bool any = _libraryItemsRootGroup && !_libraryItemsRootGroup->ActiveToggles().empty();
    if (!any) ResetView();
    if (_removeButton) _removeButton->SetActive(any);
}

void ModEditorModule_Vorlims::RemoveVorlim() {
    if (!_currentData) return;
    const std::string name = _currentData->Name;
    Files::Delete(_currentFile);
    Files::Delete(Files::Path(_currentFile).replace_extension(".png"));
    ResetView();
    RedrawLibrary();
    LogVorlims("Saved vorlim was removed (" + name + ")");
}

}  // namespace game::TarnwickOnline
