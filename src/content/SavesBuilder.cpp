// Builds the screens of the player's saved maps and compositions: the list, the question for a name, and the screen
// while a saved map is loaded.

#include <algorithm>

#include "boot/LoadingTxt.h"
#include "content/ConnectServerScreen.h"
#include "content/SaveButton.h"
#include "content/SaveManager.h"
#include "content/SavePresetsManager.h"
#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "core/TemplateOnce.h"
#include "core/WindowOverGame.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "menu/MainPanelManager.h"
#include "menu/MenuKit.h"
#include "player/FreeCamModeButton.h"
#include "player/HudBuilder.h"

namespace game {

namespace {

using namespace Widgets;
using namespace MenuKit;

constexpr Vector2 top{0.5f, 1}, bottom{0.5f, 0}, middle{0.5f, 0.5f};

Button& Choice(GameObject& plate, const char* name, const char* text, const char* icon, Vector2 corner, Vector2 place,
               float width, Color color = Key) {
    Button& button = BigButton(plate, name, text, icon ? Glyph(icon) : nullptr, color);
    button.GetComponent<CanvasRect>()->Pin(corner, place, {width, 68});
    return button;
}

// Makes a window that is inactive until it is faded in. Returns the object for its texts and buttons.
GameObject& HiddenWindow(GameObject& canvas, const char* name, const char* title, Vector2 size,
                         Ref<CanvasGroup>& group) {
    Image& plate = Window(canvas, name, title, size);
    GameObject& shade = *plate.gameObject.Parent();
    shade.AddComponent<WindowOverGame>();
    group = shade.AddComponent<CanvasGroup>();
    group->alpha = 0;
    shade.SetActive(false);
    return plate.gameObject;
}

// --- Windows that exist in all scenes ---

void AddNameWindow(SaveManager& saves, GameObject& canvas) {
    GameObject& plate = HiddenWindow(canvas, "SaveNameWindow", "Save as", {640, 330}, saves.nameInput);
    auto& field = MakeInputField(plate, "SaveNameInput", "A name");
    field.GetComponent<CanvasRect>()->Pin(middle, {0, 10}, {540, 72});
    field.characterLimit = 40;
    saves.nameInputField = field;
    Button& save = Choice(plate, "SaveConfirmButton", "Save", "save", bottom, {-140, 28}, 260, Accent);
    save.OnClick.Add(saves, [&saves] { saves.SaveData(false); });
    field.confirm = save;
    Choice(plate, "SaveDiscardButton", "Back", "back", bottom, {140, 28}, 260)
        .OnClick.Add(saves, &SaveManager::DiscardSaving);
}

void AddOverwriteQuestion(SaveManager& saves, GameObject& canvas) {
    GameObject& plate =
        HiddenWindow(canvas, "OverwriteWindow", "Replace the one with this name?", {640, 260}, saves.alreadyExist);
    Choice(plate, "OverwriteButton", "Replace it", "save", bottom, {-140, 28}, 260, Danger)
        .OnClick.Add(saves, [&saves] { saves.SaveData(true); });
    Choice(plate, "OverwriteDiscardButton", "Back", "back", bottom, {140, 28}, 260).OnClick.Add(saves, [&saves] {
        SaveManager::OpenCanvasGroup(saves.alreadyExist, false);
    });
}

void AddLoadingScreen(SaveManager& saves, GameObject& canvas) {
    GameObject& screen = Place(canvas, "SaveLoading").gameObject;
    screen.GetComponent<CanvasRect>()->Stretch();
    saves.loadingScreen = screen.AddComponent<CanvasGroup>();
    saves.loadingScreen->alpha = 0;
    GameObject& ground = Ground(screen);
    Image& frame = Plate(ground, "Frame", Board, 28);
    frame.GetRect().Pin(middle, {0, 40}, {420, 420});
    Image& picture = Picture(frame.gameObject, "Picture", nullptr);
    picture.GetRect().Stretch(16, 24, 16, 16);
    saves.loadingScrenshot = picture;
    Image& line = Panel(ground, "LineBack", Shade, 16);
    line.GetRect().Pin(bottom, {0, 84}, {880, 32});
    Image& fill = Panel(line.gameObject, "Line", Accent, 0);
    fill.GetRect().Stretch(8, 6, 8, 6);
    fill.sprite = nullptr;  // the corners of a sprite would be cut off
    fill.type = Image::Type::Filled;
    fill.fillAmount = 0;
    saves.loadingLine = fill;
    Text& text = Label(ground, "Loading", "Loading", 26, {0, 0.5f});
    text.GetRect().Pin(bottom, {-340, 128}, {200, 36});
    saves.loadTxt = text.gameObject.AddComponent<LoadingTxt>([&](LoadingTxt& dots) { dots.loadTxt = text; });
    screen.SetActive(false);
}

void BuildSaveManager(Scene&) {
    if (SaveManager::Instance()) return;
    GameObject& canvas = CreateCanvas("Saves", 95).gameObject;
    auto& saves = canvas.AddComponent<SaveManager>();
    AddNameWindow(saves, canvas);
    AddOverwriteQuestion(saves, canvas);
    AddLoadingScreen(saves, canvas);
}

// --- The list ---

GameObject& MakePreset() {
    GameObject& preset = GameObject::CreateTemplate("SavePreset");
    preset.AddComponent<CanvasRect>().SetSizeDelta({208, 216});
    GivePlate(preset);
    preset.AddComponent<Button>().pressedScale = 0.97f;
    Image& frame = Panel(preset, "Frame", Accent, 20);
    frame.GetRect().Stretch(-4, -4, -4, -4);
    frame.isTarget = false;
    auto& fading = frame.gameObject.AddComponent<CanvasGroup>();
    fading.alpha = 0;
    frame.gameObject.SetActive(false);
    Image& inner = Panel(preset, "Inner", Key, 16);
    inner.GetRect().Stretch(4, 4, 4, 4);
    inner.isTarget = false;
    Image& picture = Picture(preset, "Picture", nullptr);
    picture.GetRect().Pin(top, {0, -12}, {184, 148});
    picture.preserveAspect = true;
    picture.isTarget = false;
    Text& name = Label(preset, "Name", "", 20);
    name.GetRect().Pin(bottom, {0, 12}, {184, 40});
    name.smallestSize = 13;
    TextStyle plain = name.Style();
    plain.markup = false;  // another player may have chosen the name
    name.SetStyle(plain);
    Text& message = Label(preset, "Message", "", 18);
    message.GetRect().Pin(middle, {0, 400}, {190, 40});
    preset.AddComponent<SavePreset>([&](SavePreset& item) {
        item.image = picture;
        item.saveName = name;
        item.message = message;
        item.selectFrame = fading;
    });
    return preset;
}

Ref<Transform> AddGrid(ScrollView& view, const char* name) {
    CanvasRect& grid = Place(view.content->gameObject, name);
    auto& layout = grid.gameObject.AddComponent<GridLayout>();
    layout.cellSize = {208, 216};
    layout.spacing = layout.rowSpacing = 16;
    layout.top = layout.bottom = 8;
    layout.alignment = {0.5f, 1};
    grid.gameObject.AddComponent<SizeFitter>();
    return Ref<Transform>(grid.transform);
}

void AddRenamePanel(SavePresetsManager& screen, GameObject& shade) {
    Image& plate = Window(shade, "RenameWindow", "Another name", {620, 330});
    GameObject& panel = *plate.gameObject.Parent();
    screen.renamePanel = panel;
    auto& field = MakeInputField(plate.gameObject, "RenameInput", "");
    field.GetComponent<CanvasRect>()->Pin(middle, {0, 24}, {520, 72});
    field.characterLimit = 40;
    screen.renameField = field;
    Text& message = Label(plate.gameObject, "Message", "", 20);
    message.GetRect().Pin(middle, {0, -36}, {560, 30});
    message.color = Danger;
    screen.renameMessage = message;
    Button& rename =
        Choice(plate.gameObject, "RenameConfirmButton", "Rename", "brush", bottom, {-140, 28}, 260, Accent);
    rename.OnClick.Add(screen, &SavePresetsManager::RenameSelected);
    field.confirm = rename;
    Choice(plate.gameObject, "RenameDiscardButton", "Back", "back", bottom, {140, 28}, 260)
        .OnClick.Add(screen, &SavePresetsManager::DiscardRename);
    panel.SetActive(false);
}

// The question for a name under which nothing is shared yet.
void AddSharedNamePanel(SavePresetsManager& screen, GameObject& shade) {
    Image& plate = Window(shade, "SharedNameWindow", "A name to share it under", {700, 440});
    GameObject& panel = *plate.gameObject.Parent();
    Text& message = Label(plate.gameObject, "Message", "", 22);
    message.GetRect().Pin(top, {0, -92}, {620, 64});
    auto& field = MakeInputField(plate.gameObject, "SharedNameInput", "A name");
    field.GetComponent<CanvasRect>()->Pin(middle, {0, 4}, {580, 72});
    field.characterLimit = 60;
    const auto mark = [&](const char* name, const char* text, float x) -> GameObject& {
        Text& made = Label(plate.gameObject, name, text, 20);
        made.GetRect().Pin(middle, {x, -58}, {200, 30});
        made.color = Danger;
        made.gameObject.SetActive(false);
        return made.gameObject;
    };
    auto& question = screen.nameIsNotAvailableStuff;
    question.nameIsTooLong = mark("TooLong", "Too long", -200);
    question.nameIsNotAvailable = mark("Taken", "Taken", 0);
    question.nameIsNotOnlyInLatin = mark("NotLatin", "Latin letters only", 200);
    Text& spinner = Label(plate.gameObject, "Checking", "Loading", 22, {0, 0.5f});
    spinner.GetRect().Pin(middle, {0, -94}, {110, 32});
    spinner.gameObject.AddComponent<LoadingTxt>([&](LoadingTxt& dots) {
        dots.loadTxt = spinner;
        dots._autoStart = true;
    });
    question.checkSpinner = spinner.gameObject;
    question.messageText = message;
    question.inputField = field;
    question.tab = panel;
    Button& share =
        Choice(plate.gameObject, "SharedNameConfirmButton", "Share", "cloud", bottom, {-140, 28}, 260, Accent);
    share.OnClick.Add(screen, &SavePresetsManager::CheckNameInInputField);
    field.confirm = share;
    Choice(plate.gameObject, "SharedNameDiscardButton", "Back", "back", bottom, {140, 28}, 260)
        .OnClick.Add(screen, &SavePresetsManager::DiscardRename);
    panel.SetActive(false);
}

// Makes a white disc that fades towards its edge.
SpriteRef GlowSprite() {
    static const SpriteRef glow = [] {
        constexpr int size = 64;
        const auto texture = std::make_shared<Texture>(size, size);
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x) {
                const Vector2 offset = Vector2(float(x) + 0.5f, float(y) + 0.5f) / (size / 2.0f) - Vector2(1, 1);
                const float light = std::max(0.0f, 1 - offset.Length());
                texture->SetPixel(x, y, Color::White.WithAlpha(light * light * (3 - 2 * light)));
            }
        return MakeSprite(texture);
    }();
    return glow;
}

void FillScreen(SavePresetsManager& screen, GameObject& plate, bool inGame) {
    Image& light = Picture(plate, "Light", GlowSprite());
    light.GetRect().Pin(middle, {0, 0}, {720, 480});
    light.preserveAspect = false;
    light.color = Key;
    light.isTarget = false;
    screen.lightFx = light.transform;
    Text& notice = Label(plate, "Empty", "Nothing saved yet", 28);
    notice.GetRect().Pin(middle, {0, 0}, {480, 40});
    screen.emptyNotice = notice.gameObject;
    const auto addTab = [&](const char* name, const char* text, const char* tab, float x) -> Button& {
        Button& button = Choice(plate, name, text, nullptr, {0, 1}, {x, -24}, 190);
        button.gameObject.AddComponent<CanvasGroup>();
        button.OnClick.Add(screen, [&screen, tab] { screen.OpenTab(tab); });
        return button;
    };
    Button& maps = addTab("SavesTabButton", "Maps", "saves", 32);
    Button& compositions = addTab("KelvaryTabButton", "Built things", "kelvary", 230);
    screen.savesTabButton = maps;
    screen.savesTabButtonCanvasGroup = maps.GetComponent<CanvasGroup>();
    screen.kelvaryTabButtonCanvasGroup = compositions.GetComponent<CanvasGroup>();
    ScrollView& view = MakeScrollView(plate, "PresetList");
    view.GetComponent<CanvasRect>()->Stretch(24, 112, 24, 104);
    view.content->GetComponent<VerticalLayout>()->controlsHeight = true;
    screen.scrollRect = view;
    view.wheelStep = 232;  // a row, as there may be a hundred of them
    screen.presetsContent = AddGrid(view, "Maps");
    screen.kelvaryContent = AddGrid(view, "Compositions");
    screen.presetsPrefab = TemplateOnce("SavePreset", MakePreset);

    const auto addCloud = [&](const char* name, const char* text, const char* icon, float x) -> Button& {
        Button& button = Choice(plate, name, text, icon, {0, 1}, {x, -24}, 160);
        button.transform.Find("Label")->GetComponent<Text>()->SetFontSize(21);
        return button;
    };
    const auto onSelected = [&](Button& button, void (SavePresetsManager::*action)()) {
        button.OnClick.Add(screen, action);
        screen.buttonsForSelected.emplace_back(button);
    };
    onSelected(addCloud("PresetShareButton", "Share", "rise", 448), &SavePresetsManager::ExportToCloudStart);
    addCloud("PresetCloudButton", "Cloud", "cloud", 616).OnClick.Add(screen, &SavePresetsManager::OpenCloud);

    float x = 24;
    const auto add = [&](const char* name, const char* text, const char* icon, Color color = Key) -> Button& {
        Button& button = Choice(plate, name, text, icon, {0, 0}, {x, 28}, 186, color);
        button.transform.Find("Label")->GetComponent<Text>()->SetFontSize(21);
        x += 196;
        return button;
    };
    onSelected(add("PresetLoadButton", "Load", "play", Accent), &SavePresetsManager::ClickLoad);
    if (inGame)
        add("PresetSaveButton", "Save", "plus").OnClick.Add(screen, [&screen] {
            screen.Open(false);
            if (auto* saves = SaveManager::Instance()) saves->TypePresetName();
        });
    onSelected(add("PresetRenameButton", "Name", "brush"), &SavePresetsManager::AskForName);
    onSelected(add("PresetDeleteButton", "Delete", "erase"), &SavePresetsManager::DeleteSelectedPreset);
    onSelected(add("PresetExportButton", "Export", "rise"), &SavePresetsManager::Export);
    add("PresetImportButton", "Import", "download").OnClick.Add(screen, &SavePresetsManager::Import);
}

void BuildPresets(Scene& scene) {
    auto* hud = FindComponent<MainUIManager>(scene);
    if (!hud || !hud->mainPlayScreen) return;
    GameObject& canvas = CreateCanvas("Presets", 26).gameObject;
    Image& plate = Window(canvas, "PresetsWindow", "SAVE PRESETS", {1214, 656});
    GameObject& shade = *plate.gameObject.Parent();
    shade.SetActive(false);
    shade.AddComponent<WindowOverGame>();
    auto& group = shade.AddComponent<CanvasGroup>();
    group.alpha = 0;
    auto& screen = shade.AddComponent<SavePresetsManager>();
    screen.canvasGroup = group;
    if (Transform* title = plate.transform.Find("Title")) {
        screen.title = title->GetComponent<Text>();
        screen.title->SetAlignment({1, 0.5f});  // beside the tabs, which are on the left
        screen.title->GetRect().Pin({1, 1}, {-72, -24}, {350, 68});
        screen.title->smallestSize = 24;
    }
    FillScreen(screen, plate.gameObject, true);
    screen.uploadingStuff = ConnectServerScreen::AddTo(plate.gameObject, 34, "The cloud can't be reached");
    Button& close = IconButton(plate.gameObject, "PresetsCloseButton", Glyph("close"));
    close.GetComponent<CanvasRect>()->Pin({1, 1}, {20, 20}, {68, 68});
    close.OnClick.Add(screen, [&screen] { screen.Open(false); });
    AddRenamePanel(screen, shade);
    AddSharedNamePanel(screen, shade);

    // The free camera hides these, but a player who builds a composition needs them.
    for (const char* name :
         {"Crosshair", "EraseMapButton", "SettingsButton", "Catalogue", "TouchControls/LookJoystick/Hands"})
        if (Transform* part = hud->mainPlayScreen->GetTransform().Find(name))
            hud->kelvaryRoomActivateCollection.emplace_back(part->gameObject);
    for (const bool inRoom : {false, true}) {
        Button& button = HudBuilder::AddCorner(*hud->mainPlayScreen, inRoom ? "CompositionButton" : "SavesButton",
                                               "save", "F5", HudBuilder::upperLeft, {20, -236});
        auto& opener = button.gameObject.AddComponent<SaveButton>();
        opener.savePresetsManager = Ref<SavePresetsManager>(screen);
        opener.enableOnKelvary = inRoom;
        button.OnClick.Add(opener, &SaveButton::OnClick);
        auto* freeCamera = FindComponent<FreeCamModeButton>(scene);
        if (freeCamera && !inRoom) freeCamera->objectsToSwitch.emplace_back(button.gameObject);
    }
}

void BuildSavesPanel(Scene& scene) {
    auto* panels = FindComponent<MainPanelManager>(scene);
    if (!panels) return;
    GameObject& panel = MenuPanel(*panels, "Saves", "What you built");
    auto& screen = panel.AddComponent<SavePresetsManager>();
    Image& plate = Plate(panel, "Plate", Board, 28);
    plate.GetRect().Pin(middle, {0, -48}, {1214, 592});
    FillScreen(screen, plate.gameObject, false);
    panels->panels.back().defaultSelected = Ref<Selectable>(screen.savesTabButton.Get());
    screen.uploadingStuff = ConnectServerScreen::AddTo(plate.gameObject, 34, "The cloud can't be reached");
    AddRenamePanel(screen, panel);
    AddSharedNamePanel(screen, panel);
}

const SceneBuilder managerOfMenu("MainMenu", 12, "Saves", BuildSaveManager);
const SceneBuilder savesPanel("MainMenu", 112, "Presets", BuildSavesPanel);
const PlayLayer manager(12, "Saves", BuildSaveManager);
const PlayLayer presets(310, "Presets", BuildPresets);

}  // namespace

}  // namespace game
