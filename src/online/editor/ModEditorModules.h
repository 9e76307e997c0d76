#pragma once

#include "engine/base/Task.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "online/editor/CompositeCharacters.h"
#include "online/editor/ModEditor.h"

namespace game::TarnwickOnline {

// A part in the row of parts that the player can choose from.
class MEditor_PartItem : public Component {
public:
    Ref<Image> _iconHolder;
    Ref<Toggle> _myToogle;
};

// A stored character in the library.
class EnemiesAlliesLibraryItem : public Component {
public:
    Ref<Image> _iconHolder;
    Ref<Text> _titleLabel, _typeLabel;

    void Set(SpriteRef icon, std::string_view title, std::string_view type, Files::Path path);
    void Delete();

private:
    Files::Path _filePath;
};

// The page on which the player puts characters together from parts.
class ModEditorModule_EnemiesAllies : public ModEditorModuleCore, public HandlesPress, public HandlesDrag {
public:
    enum class CharacterType { Toilet, Agent };

    // --- Designer's values ---
    std::function<void()> makePreviews;  // called when the page is first opened
    Ref<GameObject> previewWorld;
    Ref<Camera> previewCamera;
    Ref<GameObject> toiletPivot, agentPivot;  // parents of the models, which turn with them
    Ref<CompositeToilet> _toiletPreview;
    Ref<CompositeAgent> _agentPreview;
    Ref<CanvasRect> _characterTypeSelector;
    std::vector<Ref<Image>> typeIcons;  // by CharacterType
    Ref<GameObject> _toiletsTabsGroup, _agentsTabsGroup;
    std::vector<Ref<Image>> toiletsTabs, agentsTabs;  // by the type of part
    Ref<Transform> _itemsRoot, _libraryItemsRoot;
    Ref<GameObject> itemPrefab, libraryItemPrefab;
    Ref<GameObject> _libraryWindow, _libraryEmptyBadge;

    CharacterType SelectedCharacterType = CharacterType::Toilet;
    ToiletCharacterPartType SelectedToiletsPartType = ToiletCharacterPartType::Toilets;
    AgentCharacterPartType SelectedAgentsPartType = AgentCharacterPartType::Bodies;
    CompositeToilet::RendererDataPreset ToiletConfiguration;
    CompositeAgent::RendererDataPreset AgentConfiguration;

    static Files::Path TOILETS_SAVE_PATH() { return Files::Root() / "Toilets"; }
    static Files::Path AGENTS_SAVE_PATH() { return Files::Root() / "Agents"; }

    void Show() override;
    void Hide() override;

    // --- Parts ---
    void SetCharacterType(int type);
    void SetPartType(int tab);
    void ResetPreview();
    void SetToiletPart(const ToiletsPartsPreset& preset);
    void SetAgentPart(const AgentsPartsPreset& preset);

    // --- Files. The functions that save return the path, which is empty if that failed. ---
    void AddToGame();
    Files::Path SaveToilet(const std::string& name);
    Files::Path SaveAgent(const std::string& name);
    void ShowLibrary();
    void HideLibrary();
    void Import();
    void ImportFile(const std::string& path);
    void Export();

    void Update() override;
    void OnDrag(Pointer& pointer) override;

private:
    template <class Preset> void AddItems(const std::vector<Preset>& presets);
    template <class Record> Record TakeRecord(const std::string& name);
    template <class Record> void AddToLibrary(const Files::Path& folder, const char* kind);
    template <class Record>
    bool ImportRecord(const std::string& text, const Files::Path& folder, const Files::Path& picked);
    void LoadPartItems();
    void LoadLibraryItems();
    void ShowChange();
    void TurnTo(float angle);
    Task<> PickFile();
    Task<> ExportFile(Files::Path path);
};

// A stored picture monster in the library.
class MEditor_VorlimItem : public Component {
public:
    Ref<Text> _nameLabel;
    Ref<Image> _previewHolder;
    Ref<Toggle> _myToggle;
};

// The page on which the player makes picture monsters.
class ModEditorModule_Vorlims : public ModEditorModuleCore {
public:
    struct VorlimData {
        std::string Name;
        float Scale = 0;  // 0 to 1, where 1 is the largest face
        static constexpr float Version = 0.1f;

        RECORD_FIELDS(Name, Scale, Version)
    };
    static constexpr int MAX_IMAGE_SIZE = 512;  // pixels a side; no face is shown larger

    // --- Designer's values ---
    std::function<void()> makePreviews;  // called when the page is first opened
    Ref<GameObject> previewWorld;
    Ref<SpriteRenderer> _previewHolder;
    Ref<RawImage> _previewView;
    Ref<GameObject> _previewDescription;  // text that asks the player for a picture
    Ref<Slider> _scaleSlider;
    Ref<GameObject> _saveButton, _removeButton, _buttonsLine;
    Ref<Transform> _libraryItemsRoot;
    Ref<ToggleGroup> _libraryItemsRootGroup;
    Ref<GameObject> _libraryEmptyLabel, rowPrefab, itemPrefab, emptyItemPrefab;

    static Files::Path VORLIMS_SAVE_PATH() { return Files::Root() / "Vorlims"; }
    // Returns the scale of a monster's face for a value of the slider.
    static float FaceScale(float value);
    // Returns null if there is no such picture.
    static SpriteRef LoadPNG(const Files::Path& path);
    // Makes a picture fit the face of a monster: it has the same size there, however many pixels it has.
    static SpriteRef ConvertToSprite(TextureRef texture);

    void Show() override;
    void Hide() override;
    void ResetView() override;

    void OpenSavePopup();
    void SaveVorlim(const std::string& name);
    void LoadImage();
    void SetPreview(SpriteRef sprite, std::optional<VorlimData> data = {});
    void RedrawLibrary();
    void RemoveVorlim();

    void Update() override;

private:
    void CheckIfAnyItemSelected();
    void EmptyLibrary();
    Task<> PickImage();

    std::optional<VorlimData> _currentData;  // record of the stored monster that is shown; empty for a new one
    Files::Path _currentFile;
    bool _previewActive = false;
};

}  // namespace game::TarnwickOnline
