#include "content/EditorKit.h"
#include "content/SaveManager.h"
#include "core/LoggerHelper.h"
#include "core/RecordFile.h"
#include "core/TellPlayer.h"
#include "engine/input/Input.h"
#include "engine/platform/Platform.h"
#include "online/editor/ModEditorModules.h"

namespace game::TarnwickOnline {

static void LogCharacters(const std::string& message) {
    LoggerHelper::Log("<color=green>MEditor >> EnemiesAllies >> " + message + "</color>");
}

// Removes all items. They are hidden first, as they would take up space in the layout until the end of the frame.
static void Empty(const Ref<Transform>& list) {
    if (!list) return;
    const std::vector<Transform*> children = list->Children();
    for (Transform* child : children) {
        child->gameObject.SetActive(false);
        Destroy(child->gameObject);
    }
}

// --- Parts ---

void ModEditorModule_EnemiesAllies::Show() {
    if (makePreviews) std::exchange(makePreviews, nullptr)();
    if (previewWorld) previewWorld->SetActive(true);
    ModEditorModuleCore::Show();
    const ModEditor* editor = ModEditor::Instance();
    const bool enemies = editor && editor->SelectedTab == ModEditor::TabType::Enemies;
    SetCharacterType(int(enemies ? CharacterType::Toilet : CharacterType::Agent));
}

void ModEditorModule_EnemiesAllies::Hide() {
    if (previewWorld) previewWorld->SetActive(false);
    if (_libraryWindow && _libraryWindow->ActiveSelf()) HideLibrary();
    ModEditorModuleCore::Hide();
    Empty(_itemsRoot);
    (*ModEditor::OnCharactersChanged)();
}

void ModEditorModule_EnemiesAllies::ResetPreview() {
    using enum ToiletCharacterPartType;
    const ModEditorConfiguration& all = ModEditorConfiguration::Data();
    ToiletConfiguration = {};
    AgentConfiguration = {};
    if (_toiletPreview)
        for (const auto type : {Accessories, Arms, Colors, Heads, Platforms, Systems, Toilets})
            if (const auto parts = all.GetToiletsParts(type); !parts.empty()) _toiletPreview->SetPart(parts.front());
    using Agent = AgentCharacterPartType;
    if (_agentPreview)
        for (const auto type : {Agent::Accessories, Agent::Bodies, Agent::Heads, Agent::Systems, Agent::Weapons})
            if (const auto parts = all.GetAgentParts(type); !parts.empty()) _agentPreview->SetPart(parts.front());
    TurnTo(0);
    ShowChange();
}

void ModEditorModule_EnemiesAllies::SetCharacterType(int type) {
    SelectedCharacterType = CharacterType(type);
    const bool toilet = SelectedCharacterType == CharacterType::Toilet;
    if (_characterTypeSelector) _characterTypeSelector->SetAnchoredPosition({toilet ? -38.8f : 38.8f, 0});
    for (const auto& [object, shown] : {std::pair(toiletPivot, toilet),
                                        {_toiletsTabsGroup, toilet},
                                        {agentPivot, !toilet},
                                        {_agentsTabsGroup, !toilet}})
        if (object) object->SetActive(shown);
    ResetPreview();
    SetPartType(0);
}

void ModEditorModule_EnemiesAllies::SetPartType(int tab) {
    const bool toilet = SelectedCharacterType == CharacterType::Toilet;
    if (toilet)
        SelectedToiletsPartType = ToiletCharacterPartType(tab);
    else
        SelectedAgentsPartType = AgentCharacterPartType(tab);
    const std::vector<Ref<Image>>& tabs = toilet ? toiletsTabs : agentsTabs;
    for (int i = 0; i < int(tabs.size()); ++i) tabs[i]->color = i == tab ? EditorKit::Chosen : MenuKit::Key;
    LoadPartItems();
}

void ModEditorModule_EnemiesAllies::LoadPartItems() {
    Empty(_itemsRoot);
    const ModEditorConfiguration& all = ModEditorConfiguration::Data();
    if (SelectedCharacterType == CharacterType::Toilet)
        AddItems(all.GetToiletsParts(SelectedToiletsPartType));
    else
        AddItems(all.GetAgentParts(SelectedAgentsPartType));
}

template <class Preset> void ModEditorModule_EnemiesAllies::AddItems(const std::vector<Preset>& presets) {
    if (!itemPrefab || !_itemsRoot) return;
    int number = 0;
    for (const Preset& preset : presets) {
        auto& item = *Instantiate(*itemPrefab, _itemsRoot.Get()).template GetComponent<MEditor_PartItem>();
        item.gameObject.name = "Part" + std::to_string(number++);
        item._iconHolder->sprite = preset.Icon;
        if (preset.Color != Color::Clear) item._iconHolder->color = preset.Color;
        item._myToogle->SetGroup(_itemsRoot->GetComponent<ToggleGroup>());
        if constexpr (std::is_same_v<Preset, ToiletsPartsPreset>) {
            item._myToogle->SetSilently(ToiletConfiguration.IdOf(preset.Type) == preset.Id);
            item._myToogle->OnValueChanged.Add(*this, [this, preset](bool on) {
                if (on) SetToiletPart(preset);
            });
        } else {
            item._myToogle->SetSilently(AgentConfiguration.IdOf(preset.Type) == preset.Id);
            item._myToogle->OnValueChanged.Add(*this, [this, preset](bool on) {
                if (on) SetAgentPart(preset);
            });
        }
    }
}

void ModEditorModule_EnemiesAllies::SetToiletPart(const ToiletsPartsPreset& preset) {
    ToiletConfiguration.IdOf(preset.Type) = preset.Id;
    if (_toiletPreview) _toiletPreview->SetPart(preset);
    ShowChange();
}

void ModEditorModule_EnemiesAllies::SetAgentPart(const AgentsPartsPreset& preset) {
    AgentConfiguration.IdOf(preset.Type) = preset.Id;
    if (_agentPreview) _agentPreview->SetPart(preset);
    ShowChange();
}

void ModEditorModule_EnemiesAllies::ShowChange() {
    const Ref<GameObject>& pivot = SelectedCharacterType == CharacterType::Toilet ? toiletPivot : agentPivot;
    if (pivot && previewCamera) EditorKit::Frame(*pivot, *previewCamera);
}

// --- Turning ---

// Turns both models, so that the next one is seen from the same side.
void ModEditorModule_EnemiesAllies::TurnTo(float angle) {
    for (const Ref<GameObject>& pivot : {toiletPivot, agentPivot})
        if (pivot) pivot->GetTransform().SetLocalEulerAngles({0, angle, 0});
}

void ModEditorModule_EnemiesAllies::OnDrag(Pointer& pointer) {
    constexpr float turn = 360;  // degrees for the whole width of the screen
    if (agentPivot)
        TurnTo(agentPivot->GetTransform().LocalEulerAngles().y - turn * pointer.delta.x / Input().ScreenSize().x);
}

void ModEditorModule_EnemiesAllies::Update() {
    if (_libraryEmptyBadge && _libraryItemsRoot) _libraryEmptyBadge->SetActive(_libraryItemsRoot->ChildCount() == 0);
}

// --- Saving ---

void ModEditorModule_EnemiesAllies::AddToGame() {
    ModEditor* editor = ModEditor::Instance();
    if (!editor || !editor->Popups.Save) return;
    editor->Popups.Save->Show([this](const std::string& name) {
        if (SelectedCharacterType == CharacterType::Toilet)
            SaveToilet(name);
        else
            SaveAgent(name);
    });
}

template <class Record> Record ModEditorModule_EnemiesAllies::TakeRecord(const std::string& name) {
    Record record;
    record.Name = name;
    if (previewCamera && previewCamera->target) {
        previewCamera->Draw();
        record.Icon = SaveManager::TextureToString(previewCamera->target->Read());
    }
    const ModEditor* editor = ModEditor::Instance();
    record.IsAllies = editor && editor->SelectedTab == ModEditor::TabType::Allies;
    if constexpr (std::is_same_v<Record, CompositeToilet::DataPreset>)
        record.RendererData = ToiletConfiguration;
    else
        record.RendererData = AgentConfiguration;
    return record;
}

static Files::Path PlaceFor(const std::string& name, const Files::Path& folder) {
    return folder / (ModEditor::FileName(name) + ".json");
}

// Returns the path of the file, which is empty if it could not be written.
template <class Record> static Files::Path Store(const Record& record, const Files::Path& folder) {
    const Files::Path path = PlaceFor(record.Name.value_or(""), folder);
    std::string problem;
    if (Files::Write(path, GeneralJson::Write(record), &problem)) return path;
    LoggerHelper::LogError(path.filename().string() + " cannot be stored: " + problem);
    TellPlayer("It could not be saved");
    return {};
}

Files::Path ModEditorModule_EnemiesAllies::SaveToilet(const std::string& name) {
    const std::string own = ModEditor::FreeName(name, TOILETS_SAVE_PATH(), ".json");
    const Files::Path path = Store(TakeRecord<CompositeToilet::DataPreset>(own), TOILETS_SAVE_PATH());
    if (!path.empty()) LogCharacters("Toilet saved (" + path.string() + ")");
    return path;
}

Files::Path ModEditorModule_EnemiesAllies::SaveAgent(const std::string& name) {
    const std::string own = ModEditor::FreeName(name, AGENTS_SAVE_PATH(), ".json");
    const Files::Path path = Store(TakeRecord<CompositeAgent::DataPreset>(own), AGENTS_SAVE_PATH());
    if (!path.empty()) LogCharacters("Agent saved (" + path.string() + ")");
    return path;
}

// --- The library ---

void ModEditorModule_EnemiesAllies::ShowLibrary() {
    if (_libraryWindow) _libraryWindow->SetActive(true);
    LoadLibraryItems();
}

void ModEditorModule_EnemiesAllies::HideLibrary() {
    if (_libraryWindow) _libraryWindow->SetActive(false);
    Empty(_libraryItemsRoot);
}

template <class Record> void ModEditorModule_EnemiesAllies::AddToLibrary(const Files::Path& folder, const char* kind) {
    const std::vector<Files::Path> files = Files::List(folder, ".json");
    LogCharacters("Custom " + std::string(kind) + " found " + std::to_string(files.size()));
    for (const Files::Path& file : files) {
        const auto record = RecordFile::Load<Record, GeneralJson>(file);
        if (!record || !libraryItemPrefab || !_libraryItemsRoot) continue;
        auto& item =
            *Instantiate(*libraryItemPrefab, _libraryItemsRoot.Get()).template GetComponent<EnemiesAlliesLibraryItem>();
        const TextureRef picture = record->Icon.empty() ? nullptr : SaveManager::StringToTexture(record->Icon);
        item.Set(picture ? MakeSprite(picture) : nullptr, record->Name.value_or(""),
                 record->IsAllies ? "Allies" : "Enemies", file);
    }
}

void ModEditorModule_EnemiesAllies::LoadLibraryItems() {
    Empty(_libraryItemsRoot);
    AddToLibrary<CompositeToilet::DataPreset>(TOILETS_SAVE_PATH(), "toilets");
    AddToLibrary<CompositeAgent::DataPreset>(AGENTS_SAVE_PATH(), "agents");
}

void EnemiesAlliesLibraryItem::Set(SpriteRef icon, std::string_view title, std::string_view type, Files::Path path) {
    if (_iconHolder) {
        _iconHolder->sprite = std::move(icon);
        _iconHolder->SetEnabled(_iconHolder->sprite != nullptr);
    }
    if (_titleLabel) _titleLabel->SetText(AsTyped(title));
    if (_typeLabel) _typeLabel->SetText(type);
    _filePath = std::move(path);
    gameObject.name = _filePath.stem().string();
    if (Transform* remove = transform.Find("Remove"))
        remove->GetComponent<Button>()->OnClick.Add(*this, &EnemiesAlliesLibraryItem::Delete);
}

void EnemiesAlliesLibraryItem::Delete() {
    if (!Files::Delete(_filePath)) return;
    gameObject.SetActive(false);
    Destroy(gameObject);
}

// --- Import and export ---

void ModEditorModule_EnemiesAllies::Import() { PickFile(); }

Task<> ModEditorModule_EnemiesAllies::PickFile() {
    const Ref<ModEditorModule_EnemiesAllies> self(this);
    const std::string picked = co_await Platform().pickers.PickFile("json");
    if (picked.empty())
        LogCharacters("Operation cancelled");
    else if (self)
        ImportFile(picked);
}

static void Refuse(const Files::Path& picked) {
    // The catalogue's editor stores another kind of record.
    const bool ofCatalogue = Files::Read(picked).value_or("").starts_with("{\"configurations\"");
    TellPlayer(picked.filename().string() +
               (ofCatalogue ? " was made in the catalogue: import it there" : " is damaged, or not a character"));
}

template <class Record>
bool ModEditorModule_EnemiesAllies::ImportRecord(const std::string& text, const Files::Path& folder,
                                                 const Files::Path& picked) {
    std::string problem;
    auto record = GeneralJson::Read<Record>(text, &problem);
    if (!record) {
        LoggerHelper::LogError(picked.filename().string() + " cannot be read: " + problem);
        Refuse(picked);
        return false;
    }
    const std::string name = record->Name.value_or("");
    record->Name = ModEditor::FreeName(name.empty() ? picked.stem().string() : name, folder, ".json");
    if (Store(*record, folder).empty()) return false;
    // The next agent that the player saves begins with the same parts.
    if constexpr (std::is_same_v<Record, CompositeAgent::DataPreset>) AgentConfiguration = record->RendererData;
    LogCharacters("Toilet loaded (" + folder.string() + "/" + ModEditor::FileName(record->Name.value_or("")));
    return true;
}

void ModEditorModule_EnemiesAllies::ImportFile(const std::string& path) {
    const auto text = Files::Read(path);
    if (!text || text->find("RendererData") == std::string::npos) return Refuse(path);
    const bool toilet = text->find("ArmsId") != std::string::npos;
    if (toilet ? ImportRecord<CompositeToilet::DataPreset>(*text, TOILETS_SAVE_PATH(), path)
               : ImportRecord<CompositeAgent::DataPreset>(*text, AGENTS_SAVE_PATH(), path))
        ShowLibrary();
}

void ModEditorModule_EnemiesAllies::Export() {
    ModEditor* editor = ModEditor::Instance();
    if (!editor || !editor->Popups.Save) return;
    const std::string name = "Character_" + std::to_string(Random().Range(10000, 9999999));
    editor->Popups.Save->Show(
        [this](const std::string& typed) {
            const Files::Path folder = Files::Root() / "Cache" / "Export";
            const Files::Path path = SelectedCharacterType == CharacterType::Toilet
                                         ? Store(TakeRecord<CompositeToilet::DataPreset>(typed), folder)
                                         : Store(TakeRecord<CompositeAgent::DataPreset>(typed), folder);
            if (!path.empty()) ExportFile(path);
        },
        name);
}

Task<> ModEditorModule_EnemiesAllies::ExportFile(Files::Path path) {
    const Task<bool> copy = Platform().pickers.Export(path.string());
    Files::Delete(path);
    co_await copy;
}

}  // namespace game::TarnwickOnline
