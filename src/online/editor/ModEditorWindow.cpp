// The window of the editor for the online game, and the models that the player sees there.

#include "actors/kinds/CompositeCharacter.h"
#include "content/EditorKit.h"
#include "core/Glyphs.h"
#include "core/Layers.h"
#include "core/TemplateOnce.h"
#include "core/WindowOverGame.h"
#include "engine/base/World.h"
#include "online/editor/ModEditorModules.h"
#include "online/lobby/LoadMapButton.h"

namespace game::TarnwickOnline {

namespace {

using namespace Widgets;
using EditorKit::MakeKey;
using MenuKit::Board;

constexpr Vector2 upperLeft{0, 1}, upperRight{1, 1}, upper{0.5f, 1}, lower{0.5f, 0}, center{0.5f, 0.5f};
constexpr float column = 24, wide = 224;  // distance from the edge, and width, of the columns at the left and right

GameObject& MakeWorld(const char* name, float height) {
    GameObject& world = GameObject::Create(name);
    world.SetActive(false);
    world.GetTransform().SetPosition({0, height, 0});  // where no player can see it
    world.KeepAcrossScenes();
    return world;
}

GameObject& MakePage(GameObject& window, const char* name) {
    CanvasRect& page = Place(window, name);
    page.Stretch();
    page.gameObject.SetActive(false);
    return page.gameObject;
}

RawImage& ShowCamera(GameObject& frame, const char* name, const Camera& camera) {
    auto& view = Place(frame, name).gameObject.AddComponent<RawImage>();
    view.texture = camera.target;
    return view;
}

// --- Characters ---

void MakeCharacters(ModEditorModule_EnemiesAllies& module) {
    for (Ref<GameObject>* pivot : {&module.toiletPivot, &module.agentPivot}) {
        *pivot = module.previewWorld->AddChild("Pivot");
        (*pivot)->SetActive(false);
    }
    module._toiletPreview = MakeCompositeToilet(*module.toiletPivot);
    module._agentPreview = MakeCompositeAgent(*module.agentPivot);
    module.previewWorld->SetLayerInTree(Layer::UI);
    const ModEditorConfiguration& parts = ModEditorConfiguration::Data();
    module.typeIcons[0]->sprite = parts.GetToiletsParts(ToiletCharacterPartType::Toilets)[1].Icon;
    module.typeIcons[1]->sprite = parts.GetAgentParts(AgentCharacterPartType::Bodies).front().Icon;
}

void AddCharacterTypes(ModEditorModule_EnemiesAllies& module) {
    Image& panel = Panel(module.gameObject, "CharacterTypes");
    panel.GetRect().Pin(upperLeft, {column, -264}, {wide, 88});
    Image& marker = Panel(panel.gameObject, "Marker", EditorKit::Chosen);
    marker.GetRect().Pin(center, {}, {76, 76});
    marker.isTarget = false;
    module._characterTypeSelector = marker.GetRect();
    for (const auto& [type, name, place] : {std::tuple(0, "TypeToilet", -38.8f), {1, "TypeAgent", 38.8f}}) {
        Button& button = MakeIconButton(panel.gameObject, name, nullptr, Color::Clear);
        button.GetComponent<CanvasRect>()->Pin(center, {place, 0}, {72, 72});
        auto* icon = button.transform.Find("Icon")->GetComponent<Image>();
        icon->GetRect().Stretch(6, 6, 6, 6);
        module.typeIcons.emplace_back(icon);
        button.OnClick.Add(module, [&module, type = type] { module.SetCharacterType(type); });
    }
}

void AddPartTabs(ModEditorModule_EnemiesAllies& module, const char* name, const std::vector<std::string>& types,
                 std::vector<Ref<Image>>& tabs, Ref<GameObject>& group) {
    ScrollView& row = EditorKit::MakeRow(module.gameObject, name, 164, 68);
    group = row.gameObject;
    for (int i = 0; i < int(types.size()); ++i) {
        Button& tab = MakeButton(row.content->gameObject, types[i] + "Tab", types[i], MenuKit::Key);
        tab.GetComponent<CanvasRect>()->SetSizeDelta({152, 64});
        tab.transform.Find("Label")->GetComponent<Text>()->SetFontSize(20);
        tab.OnClick.Add(module, [&module, i] { module.SetPartType(i); });
        tabs.emplace_back(tab.GetComponent<Image>());
    }
}

// A picture that stays pressed, with a bar below it while it is chosen.
Toggle& AddChoice(GameObject& root, const char* name, Vector2 size, Ref<Image>& picture) {
    Image& plate = Panel(root, name, ControlColor);
    plate.GetRect().SetSizeDelta(size);
    Image& bar = Panel(plate.gameObject, "Chosen", Accent, 4);
    bar.GetRect().Pin(lower, {0, 4}, {size.x - 32, 8});
    bar.isTarget = false;
    Image& icon = Picture(plate.gameObject, "Picture", nullptr);
    icon.isTarget = false;
    picture = icon;
    return plate.gameObject.AddComponent<Toggle>([&](Toggle& toggle) { toggle.checkmark = bar; });
}

GameObject& PartItem() {
    Ref<Image> icon;
    Toggle& toggle = AddChoice(GameObject::CreateTemplate("CharacterParts"), "Part", {128, 128}, icon);
    icon->GetRect().Stretch(12, 16, 12, 8);
    toggle.gameObject.AddComponent<MEditor_PartItem>([&](MEditor_PartItem& item) {
        item._iconHolder = icon;
        item._myToogle = toggle;
    });
    return toggle.gameObject;
}

GameObject& LibraryItem() {
    Image& plate = Panel(GameObject::CreateTemplate("CharacterLibrary"), "Character", MenuKit::Key);
    Image& picture = Picture(plate.gameObject, "Picture", nullptr);
    picture.GetRect().Pin(upper, {0, -8}, {172, 172});
    Text& title = Label(plate.gameObject, "Title", "", 20);
    title.GetRect().Pin(lower, {0, 32}, {172, 28});
    title.smallestSize = 12;
    Text& type = Label(plate.gameObject, "Type", "", 16);
    type.GetRect().Pin(lower, {0, 8}, {172, 24});
    type.color = Color::White.WithAlpha(0.7f);
    MakeIconButton(plate.gameObject, "Remove", Glyph("erase"), Danger)
        .GetComponent<CanvasRect>()
        ->Pin(upperRight, {0, 0}, {64, 64});
    plate.gameObject.AddComponent<EnemiesAlliesLibraryItem>([&](EnemiesAlliesLibraryItem& item) {
        item._iconHolder = picture;
        item._titleLabel = title;
        item._typeLabel = type;
    });
    return plate.gameObject;
}

// The editor that the catalogue opens keeps its characters apart from these.
constexpr const char* NobodyYet = "Nobody here yet. Whoever you made in the catalogue is there.";

void AddLibrary(ModEditorModule_EnemiesAllies& module) {
    Image& plate = MenuKit::Window(module.gameObject, "CharacterLibrary", "MADE BY YOU", {1000, 640});
    module._libraryWindow = plate.gameObject.Parent();
    module._libraryWindow->SetActive(false);
    ScrollView& view = MakeScrollView(plate.gameObject, "Characters");
    view.GetComponent<CanvasRect>()->Stretch(28, 108, 28, 92);
    CanvasRect& grid = Place(view.content->gameObject, "Grid");
    auto& layout = grid.gameObject.AddComponent<GridLayout>();
    layout.cellSize = {188, 244};
    layout.spacing = layout.rowSpacing = 2 * Step;
    layout.left = layout.right = Step;
    layout.columns = 4;
    layout.alignment = {0.5f, 1};
    grid.gameObject.AddComponent<SizeFitter>();
    module._libraryItemsRoot = grid.transform;
    module.libraryItemPrefab = TemplateOnce("CharacterLibraryItem", LibraryItem);
    module._libraryEmptyBadge = Label(plate.gameObject, "Empty", NobodyYet, 26).gameObject;
    module._libraryEmptyBadge->GetComponent<CanvasRect>()->Pin(center, {0, 0}, {800, 64});
    MakeKey(plate.gameObject, "CharacterLibraryBack", "Back", "back", lower, {0, 28}, 260)
        .OnClick.Add(module, &ModEditorModule_EnemiesAllies::HideLibrary);
}

void AddCharactersPage(ModEditor& editor, GameObject& window) {
    auto& module = MakePage(window, "EnemiesAllies").AddComponent<ModEditorModule_EnemiesAllies>();
    editor.Modules.EnemiesAllies = module;
    module.previewWorld = MakeWorld("CharacterPreviews", 3200);
    module.previewCamera = EditorKit::AddCamera(*module.previewWorld);
    module.makePreviews = [&module] { MakeCharacters(module); };

    Image& frame = MenuKit::Plate(module.gameObject, "CharacterFrame", Board, 24);
    frame.GetRect().Pin(upper, {0, -16}, {452, 458});
    ShowCamera(frame.gameObject, "CharacterView", *module.previewCamera).GetRect().Stretch(12, 18, 12, 12);
    AddCharacterTypes(module);
    AddPartTabs(module, "ToiletTabs", {"Toilets", "Colors", "Heads", "Accessories", "Platforms", "Arms", "Systems"},
                module.toiletsTabs, module._toiletsTabsGroup);
    AddPartTabs(module, "AgentTabs", {"Bodies", "Heads", "Accessories", "Systems", "Weapons"}, module.agentsTabs,
                module._agentsTabsGroup);
    module._itemsRoot = EditorKit::MakeRow(module.gameObject, "Parts", 12, 144).content->transform;
    module._itemsRoot->gameObject.AddComponent<ToggleGroup>();
    module.itemPrefab = TemplateOnce("CharacterPart", PartItem);
    const auto add = [&](const char* name, const char* text, const char* icon, float y, Color color, auto call) {
        MakeKey(module.gameObject, name, text, icon, upperRight, {-column, y}, wide, color).OnClick.Add(module, call);
    };
    using Module = ModEditorModule_EnemiesAllies;
    add("AddToGame", "Save", "save", -104, Accent, &Module::AddToGame);
    add("CharacterLibraryButton", "Library", "catalogue", -176, MenuKit::Key, &Module::ShowLibrary);
    add("CharacterImport", "Import", "download", -248, MenuKit::Key, &Module::Import);
    add("CharacterExport", "Export", "rise", -320, MenuKit::Key, &Module::Export);
    AddLibrary(module);
}

// --- Picture monsters ---

void MakeVorlim(ModEditorModule_Vorlims& module) {
    GameObject& pivot = module.previewWorld->AddChild("Pivot");
    GameObject* model = EditorKit::CopyLooks(GameObjectType::CompositeVorlim, pivot);
    auto* face = model ? model->GetComponentInChildren<SpriteRenderer>(true) : nullptr;
    if (!face) return;
    face->sprite = nullptr;
    module._previewHolder = face;
    module.previewWorld->SetLayerInTree(Layer::UI);
    module.previewWorld->SetActive(true);  // Frame only measures active objects
    EditorKit::Frame(pivot, *module.previewWorld->GetComponentInChildren<Camera>(true));
}

GameObject& VorlimItems() {
    constexpr Vector2 size{120, 152};
    GameObject& root = GameObject::CreateTemplate("VorlimLibrary");
    CanvasRect& row = Place(root, "Row");
    row.SetSizeDelta({4 * size.x + 3 * Step, size.y});
    row.gameObject.AddComponent<HorizontalLayout>().spacing = Step;
    Ref<Image> picture;
    Toggle& toggle = AddChoice(root, "Vorlim", size, picture);
    picture->GetRect().Pin(upper, {0, -8}, {104, 104});
    picture->preserveAspect = true;
    Text& name = Label(toggle.gameObject, "Name", "", 16);
    name.GetRect().Pin(lower, {0, 12}, {112, 24});
    name.smallestSize = 10;
    toggle.gameObject.AddComponent<MEditor_VorlimItem>([&](MEditor_VorlimItem& item) {
        item._nameLabel = name;
        item._previewHolder = picture;
        item._myToggle = toggle;
    });
    Panel(root, "Empty", ControlColor.WithAlpha(0.35f)).GetRect().SetSizeDelta(size);
    return root;
}

void AddVorlimItems(ModEditorModule_Vorlims& module) {
    const Transform& items = TemplateOnce("VorlimItems", VorlimItems).GetTransform();
    module.rowPrefab = items.Find("Row")->gameObject;
    module.itemPrefab = items.Find("Vorlim")->gameObject;
    module.emptyItemPrefab = items.Find("Empty")->gameObject;
}

void AddVorlimLibrary(ModEditorModule_Vorlims& module) {
    Image& panel = Panel(module.gameObject, "VorlimLibrary", PanelColor, 16);
    panel.GetRect().Stretch(720, 24, 24, 104);
    Label(panel.gameObject, "Title", "MADE BY YOU", 26).GetRect().Pin(upper, {0, -12}, {400, 40});
    ScrollView& view = MakeScrollView(panel.gameObject, "Vorlims");
    view.GetComponent<CanvasRect>()->Stretch(8, 8, 8, 60);
    auto* layout = view.content->GetComponent<VerticalLayout>();
    layout->spacing = Step;
    layout->alignment = {0.5f, 1};
    layout->controlsWidth = layout->controlsHeight = layout->expandsWidth = false;
    module._libraryItemsRoot = view.content->transform;
    module._libraryItemsRootGroup = view.gameObject.AddComponent<ToggleGroup>();
    module._libraryItemsRootGroup->allowsAllOff = true;
    Text& empty = Label(panel.gameObject, "Empty", NobodyYet, 22);
    empty.GetRect().Pin(center, {0, 0}, {400, 64});
    module._libraryEmptyLabel = empty.gameObject;
    AddVorlimItems(module);
}

void AddVorlimsPage(ModEditor& editor, GameObject& window) {
    auto& module = MakePage(window, "Vorlims").AddComponent<ModEditorModule_Vorlims>();
    editor.Modules.Vorlims = module;
    module.previewWorld = MakeWorld("VorlimPreview", 3400);
    const Camera& camera = EditorKit::AddCamera(*module.previewWorld);
    module.makePreviews = [&module] { MakeVorlim(module); };

    constexpr float left = column + wide + 24;
    Image& frame = MenuKit::Plate(module.gameObject, "VorlimFrame", Board, 24);
    frame.GetRect().Pin(upperLeft, {left, -16}, {424, 430});
    Text& hint = Label(frame.gameObject, "Hint", "Choose a picture for its face", 26);
    hint.GetRect().Stretch(40, 40, 40, 40);
    module._previewDescription = hint.gameObject;
    RawImage& view = ShowCamera(frame.gameObject, "VorlimView", camera);
    view.GetRect().Stretch(12, 18, 12, 12);
    view.isTarget = false;
    module._previewView = view;

    Label(module.gameObject, "ScaleTitle", "Size", 22, {0, 0.5f}).GetRect().Pin(upperLeft, {left, -470}, {64, 32});
    Slider& scale = MakeSlider(module.gameObject, "VorlimSize", 0.1f, 1);
    scale.GetComponent<CanvasRect>()->Pin(upperLeft, {left + 80, -454}, {336, 64});
    module._scaleSlider = scale;
    MakeKey(module.gameObject, "LoadImage", "Choose a picture", "camera", upperLeft, {left, -534}, 424, Accent)
        .OnClick.Add(module, &ModEditorModule_Vorlims::LoadImage);
    CanvasRect& line = Place(module.gameObject, "Buttons");
    line.Pin(upperLeft, {left, -614}, {424, 64});
    module._buttonsLine = line.gameObject;
    Button& save = MakeKey(line.gameObject, "SaveVorlim", "Save", "save", upperLeft, {}, 208, Accent);
    save.OnClick.Add(module, &ModEditorModule_Vorlims::OpenSavePopup);
    module._saveButton = save.gameObject;
    Button& remove = MakeKey(line.gameObject, "RemoveVorlim", "Delete", "erase", upperRight, {}, 208, Danger);
    remove.OnClick.Add(module, &ModEditorModule_Vorlims::RemoveVorlim);
    module._removeButton = remove.gameObject;
    AddVorlimLibrary(module);
}

// --- The window ---

void AddTabs(ModEditor& editor, GameObject& window) {
    float y = -24;
    for (const char* name : {"Vorlims", "Enemies", "Allies"}) {
        CanvasRect& place = Place(window, std::string(name) + "EditorTab");
        place.Pin(upperLeft, {column, y}, {wide, 64});
        y -= 72;
        // Only the plate turns pale while another tab is open, so that the text stays readable.
        CanvasRect& look = Place(place.gameObject, "Look");
        look.Stretch();
        Image& plate = MenuKit::Plate(look.gameObject, "Plate", Color::White);
        plate.GetRect().Stretch();
        Text& label = Label(place.gameObject, "Label", name, 24);
        label.GetRect().Stretch(16, 6, 40, 0);
        label.color = OnAccent;
        Image& arrow = Picture(place.gameObject, "Arrow", Glyph("back"));
        arrow.GetRect().SetAnchors({1, 0.5f}, {1, 0.5f});
        arrow.GetRect().SetAnchoredPosition({-28, 3});
        arrow.GetRect().SetSizeDelta({28, 28});
        arrow.transform.SetLocalRotation(Quaternion::Euler(0, 0, 180));
        arrow.color = OnAccent;
        arrow.isTarget = false;
        const int id = int(editor._tabs.size());
        auto& button = place.gameObject.AddComponent<Button>([&](Button& made) { made.graphic = plate; });
        button.OnClick.Add(editor, [&editor, id] { editor.SetTab(id); });
        editor._tabs.push_back({plate, arrow.gameObject, look.gameObject.AddComponent<CanvasGroup>(), {}});
    }
}

void AddPopup(ModEditor& editor, GameObject& window) {
    Image& plate = MenuKit::Window(window, "CharacterNameWindow", "What is it called?", {640, 330});
    GameObject& shade = *plate.gameObject.Parent();
    shade.SetActive(false);
    auto& popup = shade.AddComponent<ModEditor_SavePopup>();
    editor.Popups.Save = popup;
    InputField& field = MakeInputField(plate.gameObject, "CharacterName", "Its name");
    field.GetComponent<CanvasRect>()->Pin(center, {0, 10}, {540, 72});
    field.characterLimit = 40;
    popup._saveNameField = field;
    Button& save = MakeKey(plate.gameObject, "CharacterNameSave", "Save", "save", lower, {-140, 28}, 260, Accent);
    save.OnClick.Add(popup, &ModEditor_SavePopup::Save);
    field.confirm = save;
    MakeKey(plate.gameObject, "CharacterNameBack", "Back", "back", lower, {140, 28}, 260)
        .OnClick.Add(popup, &ModEditor_SavePopup::Hide);
}

}  // namespace

void ModEditorButton::Start() {
    GetComponent<Button>()->OnClick.Add([] {
        ModEditor* editor = ModEditor::Instance();
        (editor ? *editor : ModEditor::Make()).Show();
    });
}

ModEditor& ModEditor::Make() {
    GameObject& canvas = CreateCanvas("OnlineModEditor", 60).gameObject;
    auto& editor = canvas.AddComponent<ModEditor>();
    GameObject& window = MakePage(canvas, "OnlineModEditorWindow");
    editor._window = window;
    window.AddComponent<WindowOverGame>();
    MenuKit::Ground(window);
    AddTabs(editor, window);
    Button& play = MakeKey(window, "TryFightersButton", "Try them", "play", upperLeft, {column, -368}, wide, Accent);
    play.gameObject.AddComponent<LoadMapButton>();
    play.OnClick.Add(editor, &ModEditor::Hide);
    AddCharactersPage(editor, window);
    AddVorlimsPage(editor, window);
    Button& close = MenuKit::IconButton(window, "OnlineModEditorClose", Glyph("close"));
    close.GetComponent<CanvasRect>()->Pin(upperRight, {-column, -24}, {64, 64});
    close.OnClick.Add(editor, &ModEditor::Hide);
    AddPopup(editor, window);
    return editor;
}

}  // namespace game::TarnwickOnline
