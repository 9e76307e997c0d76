// Builds the main menu: its panels, the question for the player's age, and the screen that covers the way into a map.

#include "core/Glyphs.h"

#include "actors/SkillEditor.h"
#include "boot/LoadScreen.h"
#include "boot/LoadScreenBuilder.h"
#include "boot/ScenesBundlesLoader.h"
#include "catalogue/ItemPicture.h"
#include "economy/CoinsCounter.h"
#include "economy/events/EventsScreens.h"
#include "economy/skins/SkinsSelectionManager.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/platform/Platform.h"
#include "engine/render/Palette.h"
#include "menu/AddModButton.h"
#include "menu/AgePopup.h"
#include "menu/EditorsPanel.h"
#include "menu/GameModesLoader.h"
#include "menu/MainMenu.h"
#include "menu/MainMenuButton.h"
#include "menu/MainPanelManager.h"
#include "menu/MapButton.h"
#include "menu/MapTile.h"
#include "menu/MenuBackdrop.h"
#include "menu/MenuKit.h"
#include "menu/MenuMaps.h"
#include "menu/ModeTile.h"
#include "menu/MultiplayerButton.h"
#include "menu/MyReviewManager.h"
#include "menu/RedeemCode.h"
#include "menu/SettingsBuilder.h"
#include "modes/GameModeConfig.h"
#include "modes/arena/pvp/PvpArenaDoors.h"
#include "modes/party/redlight/SquidGamePopupUI.h"
#include "online/editor/ModEditor.h"
#include "online/lobby/MainMenu.h"
#include "online/session/NetCore.h"
#include "player/DailyRewardsButton.h"
#include "player/NewMarksManager.h"
#include "player/PanelOpenButton.h"
#include "player/PanelWidgets.h"
#include "player/SceneVisibility.h"
#include "scene/AlphaSwitcher.h"
#include "scene/Map.h"
#include "services/ButtonPressTracker.h"

namespace game {

namespace {

using namespace Widgets;
using namespace MenuKit;

// These are anchors for Pin and similar calls. x grows to the right and y upwards, so an offset
// from an upper edge, such as {40, -40} for the logo, is negative in y.
constexpr Vector2 top{0.5f, 1}, bottom{0.5f, 0}, upperLeft{0, 1}, middle{0.5f, 0.5f};

// --- Home ---

// Adds the number of coins, and the buttons for the shop, the daily rewards and the skins.
void AddEconomy(GameObject& home) {
    CoinsCounter::Build(home).GetComponent<CanvasRect>()->Pin({1, 1}, {-288, -126}, {232, 72});
    // Puts the three buttons in one line, counted from the right edge. They are 72 wide and 80
    // apart, which leaves gaps of 8. The next free place would be -288, but the counter above
    // already sits there, so a fourth button means moving the counter too.
    const auto add = [&](const char* name, const char* icon, float x) -> GameObject& {
        Button& button = IconButton(home, name, Glyph(icon), *PaletteColor("orange"));
        button.GetComponent<CanvasRect>()->Pin({1, 1}, {x, -126}, {72, 72});
        return button.gameObject;
    };
    add("ShopButton", "basket", -48).AddComponent<PanelOpenButton>().namePanel = "Shop";
    add("DailyRewardsButton", "gift", -128).AddComponent<DailyRewardsButton>();
    add("SkinsButton", "shirt", -208).AddComponent<SkinsButton>();
}

// Adds the large buttons below the logo, from top to bottom.
void AddMainButtons(GameObject& home) {
    // Distance from the top of the column to the next button, as a negative number. Only add
    // changes it, so a button that is left out leaves no hole.
    float y = 0;
    const auto add = [&](const char* name, const char* text, const char* icon, Color color, float height) -> Button& {
        Button& button = BigButton(home, name, text, Glyph(icon), color);
        // The column starts 184 above the middle of the screen, and each button is placed by its
        // centre. Play has y = 0 and height 112, so its centre is at 184 - 56 = 128. Then y is
        // -128, and a button of height 80 gets its centre at 184 - 128 - 40 = 16. Its upper edge
        // at 56 is 16 below the lower edge of Play at 72.
        button.GetComponent<CanvasRect>()->Pin({0, 0.5f}, {48, y + 184 - height / 2}, {352, height});
        y -= height + 16;
        return button;
    };
    Button& play = add("PlayButton", "Play", "play", Accent, 112);
    // Play is taller than the others, so its label and icon get their own sizes. The icon reaches
    // from 32 to 96, and the label starts at 112 to stay clear of it.
    play.transform.Find("Label")->GetComponent<Text>()->SetFontSize(48);
    play.transform.Find("Label")->GetComponent<Text>()->GetRect().Stretch(112, Lip, 16, 0);
    play.transform.Find("Icon")->GetComponent<Image>()->GetRect().Pin({0, 0.5f}, {32, Lip / 2}, {64, 64});
    auto& maps = play.gameObject.AddComponent<PanelOpenButton>();
    maps.namePanel = "Maps";
    maps.marksPanel = true;
    Badge(play.gameObject);
    // A click on this button loads the scene "Lobby", so without that scene the button is left out
    // and the ones below move up.
    if (Scenes::Exists("Lobby"))
        add("MultiplayerButton", "With friends", "friends", *PaletteColor("teal"), 80)
            .gameObject.AddComponent<MultiplayerButton>();
    add("MultiplayerWindowButton", "Multiplayer", "globe", *PaletteColor("purple"), 80)
        .gameObject.AddComponent<MultiplayerWindowButton>();
    add("SettingsButton", "Settings", "settings", Key, 80).gameObject.AddComponent<PanelOpenButton>().namePanel =
        "Settings";
    GameObject& code = add("RedeemCodeButton", "Gift code", "gift", Key, 80).gameObject;
    code.AddComponent<RedeemCodeButton>();
    code.AddComponent<HideObjectOnIOS>();
}

// Adds the smaller buttons at the lower right, in rows of three.
void AddCornerButtons(GameObject& home) {
    // Index of the next cell. Cells fill from right to left, and then row by row upwards.
    int count = 0;
    const auto addButton = [&](const char* name, const char* text, const char* icon, const char* panel) -> Button& {
        Button& button = BigButton(home, name, text, Glyph(icon), Key);
        // The steps are the size of a button plus a gap of 16: 256 + 16 = 272 across and 76 + 16 =
        // 92 up. Index 4, for example, is column 1 of row 1, at {-48 - 272, 40 + 92} = {-320,
        // 132}.
        button.GetComponent<CanvasRect>()->Pin({1, 0}, {-48 - 272.0f * float(count % 3), 40 + 92.0f * float(count / 3)},
                                               {256, 76});
        if (panel) button.gameObject.AddComponent<PanelOpenButton>().namePanel = panel;
        ++count;
        return button;
    };
    addButton("SavesButton", "Saves", "save", "Saves");
    addButton("SkillsButton", "Strengths", "melee", "Editors");
    addButton("ProportionsButton", "Proportions", "grow", "CharacterEditor");
    addButton("DownloadsButton", "Downloads", "download", "DLC");
    addButton("CloudButton", "Cloud", "cloud", "Cloud");
    AddArenaButton(home);
    // The arena button is not made by addButton, so its cell has to be counted by hand. It takes
    // index 5; without this line the next button would get that cell too, instead of index 6 at
    // the start of the third row.
    ++count;
    // Passes no panel name, so this button gets no PanelOpenButton. Its click is left to the
    // ModEditorButton added below.
    Button& fighters = addButton("FightersButton", "Fighters", "plus", nullptr);
    fighters.gameObject.AddComponent<TarnwickOnline::ModEditorButton>();
    auto& unseen = fighters.gameObject.AddComponent<MainMenuButton>();
    unseen.isNew = true;
    unseen.markNew = Badge(fighters.gameObject);
}

// Builds the home panel as a template with all its buttons. BuildMenu does not call this; it
// places only an empty "DefaultHome", and this template is offered as the resource "Menu".
GameObject* MakeHome() {
    GameObject& home = GameObject::CreateTemplate("Home");
    home.AddComponent<CanvasRect>().Stretch();
    home.AddComponent<CanvasGroup>();
    home.AddComponent<Animator>([](Animator& animator) { animator.SetController(PanelAnimation()); });

    Logo(home, 84).Pin(upperLeft, {40, -40}, {560, 84});
    AddMainButtons(home);
    AddCornerButtons(home);
    AddEconomy(home);
    TarnwickOnline::NicknameHolder::Build(home);
    // The button exists only if the platform settings hold an address for it, and that address
    // becomes its link.
    if (const std::string page = Platform().Setting("communityAddress"); !page.empty()) {
        Button& button = IconButton(home, "CommunityButton", Glyph("friends"));
        button.GetComponent<CanvasRect>()->Pin({1, 1}, {-48, -212}, {80, 80});
        button.gameObject.AddComponent<ButtonLink>().page = page;
    }
    EventsScreens::BuildMenuTiles(home);
    return &home;
}

// Makes the template available under this name. A change of the name has to be made wherever the
// resource is loaded as well.
const ResourceMaker<GameObject> home("Menu", MakeHome);

// --- Panels ---

// Adds the name at the lower edge of a tile. A name that is too long scrolls to and fro.
void AddName(GameObject& tile, const std::string& text) {
    // The window spans the width of the tile less 24, so 360 in a tile of 384, and follows if the
    // cell size changes. It is 50 high and starts 8 above the lower edge, which ends it at 58,
    // just below the pictures that AddMap starts at 62.
    CanvasRect& window = Place(tile, "NameWindow");
    window.SetAnchors({0, 0}, {1, 0});
    window.SetPivot({0.5f, 0});
    window.SetAnchoredPosition({0, 8});
    window.SetSizeDelta({-24, 50});
    window.gameObject.AddComponent<Mask>();
    Text& name = Title(window.gameObject, "Name", text, 30);
    // The text must stay on one line and be as wide as its content: the scroller gets the
    // rectangles of both the text and the window, and only an unwrapped text can be wider than the
    // window. The mask cuts off what stands out.
    TextStyle style = name.Style();
    style.wraps = false;
    name.SetStyle(style);
    name.GetRect().SetSizeDelta({0, 50});
    name.gameObject.AddComponent<SizeFitter>([](SizeFitter& fitter) {
        fitter.fitsWidth = true;
        fitter.fitsHeight = false;
    });
    tile.AddComponent<TextScroller>([&](TextScroller& scroller) {
        scroller.txtRect = name.GetRect();
        scroller.maskRect = window;
    });
}

// Adds the tile of one map to the grid. The tile's parts are made first and then handed to
// MapButton, which receives the scene's name, the shown name, the lock and the mark for new maps.
void AddMap(GameObject& grid, const MenuMap& map, Color color) {
    Image& tile = Plate(grid, map.Id + "MapButton", color);
    GameObject& object = tile.gameObject;
    Image& picture = Picture(object, "Picture", MapPicture(map.Id));
    picture.GetRect().Stretch(10, 62, 10, 10);
    // A map without a picture has its image switched off, so that the coloured plate shows
    // instead.
    picture.SetEnabled(bool(picture.sprite));
    AddName(object, map.Name);
    // Covers the same area as the picture and leaves the name readable. It starts hidden, and
    // MapButton gets it as lockedObj.
    Image& lock = Panel(object, "Locked", Color(0, 0, 0, 0.6f), 16);
    lock.GetRect().Stretch(10, 62, 10, 10);
    lock.isTarget = false;
    lock.gameObject.SetActive(false);
    Picture(lock.gameObject, "Icon", Glyph("lock")).GetRect().SetSizeDelta({72, 72});
    object.AddComponent<Button>().pressedScale = 0.97f;
    object.AddComponent<MapButton>([&](MapButton& button) {
        button.nameMap = map.Id;
        button.nameMapDisplay = map.Name;
        button.lockedObj = lock.gameObject;
        button.isNew = map.IsNew;
    });
    AddDownloadState(object);
    // Has to come before the lookup below, which finds the badge by its name "NewBadge".
    Badge(object).priority = 1;
    // Keeps the badge inside the tile, since the list cuts off everything that stands out.
    object.GetTransform().Find("NewBadge")->GetComponent<CanvasRect>()->SetAnchoredPosition({-42, -26});
}

// --- Game modes ---

// One line of assets/Configs/GameModes.json. The mode's tile appears if the remote setting MODES_LIST names its id.
struct GameModeRow {
    // The id also names the tile's object, and the name is what the player reads on the tile.
    std::string id, name;
    std::string map;  // the map that the mode is played on; its picture is on the tile
    // AddGameModes turns this into the status Online, and ModeTile::Show keeps a tile with that
    // status closed to taps.
    bool online = false;
    bool locked = false;  // is shown below "Coming soon"

    RECORD_FIELDS(id, name, map, online, locked)
};

// Makes an empty tile: the picture has no sprite and the name no text until ModeTile::Show fills
// them in from a mode. The references set at the end are what Show works on.
GameObject* MakeModeTile() {
    GameObject& tile = GameObject::CreateTemplate("GameMode");
    tile.AddComponent<CanvasRect>().SetSizeDelta({560, 160});
    GivePlate(tile);
    Image& picture = Picture(tile, "Picture", nullptr);
    // The lowest strip of the plate, Lip high, stays free: the picture's centre is raised by half
    // of it and the name starts above it. The picture ends at 12 + 230 = 242, so the name at 262
    // keeps a distance of 20.
    picture.GetRect().Pin({0, 0.5f}, {12, Lip / 2}, {230, 130});
    Text& name = Title(tile, "Name", "", 30);
    name.SetAlignment({0, 0.5f});
    name.GetRect().Stretch(262, Lip, 16, 0);
    name.smallestSize = 18;
    AddDownloadState(tile);
    auto& button = tile.AddComponent<Button>();
    auto& map = tile.AddComponent<MapButton>();
    tile.AddComponent<ModeTile>([&](ModeTile& mode) {
        mode.button = button;
        mode.map = map;
        mode.picture = picture;
        mode.nameTxt = name;
    });
    return &tile;
}

// AddGameModes loads the template by this name for its GameModesLoader.
const ResourceMaker<GameObject> modeTile("Menu/GameMode", MakeModeTile);

void AddGameModes(GameObject& list) {
    GameObject& section = Place(list, "GameModes").gameObject;
    // Inside this function the name means the layout and hides the anchor constant of the same
    // name.
    auto& middle = section.AddComponent<VerticalLayout>();
    middle.alignment = {0.5f, 1};
    middle.controlsHeight = true;
    Text& heading = Title(section, "Heading", "Game modes", 34);
    heading.GetRect().SetSizeDelta({600, 64});
    // Starts hidden, so that no heading stands above an empty list. GameModesLoader gets it as
    // modes.heading.
    heading.gameObject.SetActive(false);
    CanvasRect& place = Place(section, "Rows");
    // As wide as two of the large map tiles with their gap: 560 + 28 + 560 = 1148. The layout
    // below stretches each row to this width, so the 560 in the template's size does not decide
    // it.
    place.SetSizeDelta({1148, 0});
    auto& rows = place.gameObject.AddComponent<VerticalLayout>();
    rows.spacing = 20;
    rows.alignment = {0.5f, 1};
    rows.controlsWidth = rows.expandsWidth = rows.controlsHeight = true;
    // The heading "Coming soon" stays hidden here until GameModesLoader finds such a mode.
    CanvasRect& hidden = Place(list, "Hidden");
    hidden.gameObject.SetActive(false);
    Text& soon = Title(hidden.gameObject, "Soon", "Coming soon", 34);
    soon.GetRect().SetSizeDelta({600, 56});
    place.gameObject.AddComponent<GameModesLoader>([&](GameModesLoader& modes) {
        modes.tabs = {{GameModesLoader::TabType::New, place.transform, Resources().Load<GameObject>("Menu/GameMode")}};
        modes.soonBorder = soon.transform;
        modes.heading = heading.gameObject;
        // If the list cannot be loaded, the pointer is null and the loop ends at once, which
        // leaves the loader without shipped modes.
        const auto shipped = Resources().Load<std::vector<GameModeRow>>("Configs/GameModes");
        for (size_t i = 0; shipped && i < shipped->size(); ++i) {
            const GameModeRow& row = (*shipped)[i];
            GameModeConfig mode;
            mode.gameModeId = row.id;
            mode.gameModeName = row.name;
            // A map name that is not in the enum falls back to Flatgrass, so the row still yields
            // a mode. The picture on the next line goes by the text in the row, not by this
            // result.
            mode.mapType = EnumFromName<Map::MapType>(row.map).value_or(Map::MapType::Flatgrass);
            mode.squarePicture = Resources().LoadOwn<Texture>("maps/pictures/" + row.map);
            mode.locked = row.locked;
            // Other rows keep the default status of GameModeConfig.
            if (row.online) mode.gameStatusType = TarnwickOnline::NetCore::GameStatusType::Online;
            modes.gameModes.push_back(std::move(mode));
        }
    });
}

void AddMaps(MainPanelManager& panels) {
    // MenuPanel also enters the new panel at the end of panels.panels. The use of back() further
    // down depends on this, so no other panel may be added in between.
    GameObject& panel = MenuPanel(panels, "Maps", "Choose a map");
    ScrollView& view = MakeScrollView(panel, "MapList");
    view.GetComponent<CanvasRect>()->Stretch(32, 0, 32, 112);
    view.content->GetComponent<VerticalLayout>()->controlsHeight = true;
    CanvasRect& grid = Place(view.content->gameObject, "Grid");
    auto& layout = grid.gameObject.AddComponent<GridLayout>();
    layout.cellSize = {384, 276};
    layout.spacing = layout.rowSpacing = 28;
    layout.top = layout.bottom = 12;
    layout.alignment = {0.5f, 1};
    grid.gameObject.AddComponent<SizeFitter>();
    constexpr const char* colors[] = {"green", "blue", "orange", "purple", "teal", "pink", "red"};
    // Counts only the maps that get a tile, so the colours follow one another without gaps even if
    // scenes are missing. After seven tiles they start again: the eighth has number 7, and 7 % 7 =
    // 0 is green.
    int number = 0;
    for (const MenuMap& map : MenuMaps())
        if (Scenes::Exists(map.Id)) AddMap(grid.gameObject, map, *PaletteColor(colors[number++ % std::size(colors)]));
    // With one or two maps the tiles grow from 384 x 276 to 560 x 375. This can be decided only
    // after the loop, when the number of existing scenes is known.
    if (number <= 2) layout.cellSize = {560, 375};
    // Has to follow the loop, since it looks for the first tile in the grid. The search covers the
    // grid alone, so a game mode is not chosen here.
    panels.panels.back().defaultSelected = Ref<Selectable>(grid.GetComponentInChildren<Selectable>());
    AddGameModes(view.content->gameObject);
}

void AddSettings(MainPanelManager& panels) {
    GameObject& panel = MenuPanel(panels, "Settings", "Settings");
    Image& plate = Plate(panel, "Plate", Board, 28);
    plate.GetRect().Pin(middle, {0, -40}, {860, 464});
    // Fills the plate, so it has to run before the search for the first control in it.
    BuildSettings(plate.gameObject, panel, false);
    panels.panels.back().defaultSelected = Ref<Selectable>(plate.GetComponentInChildren<Selectable>(true));
}

// --- Strength of the characters ---

// Makes a row for one character: picture and name, and a slider with its number for each of its two values.
GameObject* MakeSkillRow() {
    // The template holds no data of a character. SkillPanel keeps references to the name, the
    // sliders and the numbers, so that a row can be filled in later.
    GameObject& row = GameObject::CreateTemplate("SkillRow");
    row.AddComponent<CanvasRect>().SetSizeDelta({560, 132});
    GivePlate(row);
    auto& panel = row.AddComponent<SkillPanel>();
    Image& picture = Picture(row, "Picture", nullptr);
    picture.GetRect().Pin({0, 0.5f}, {10, Lip / 2}, {112, 112});
    // Transparent at first, since there is no sprite yet and an image without one would show as a
    // plain area.
    picture.color = Color::Clear;
    picture.gameObject.AddComponent<ItemPicture>().image = picture;
    Text& name = Title(row, "Name", "", 24);
    name.SetAlignment({0, 0.5f});
    name.GetRect().Pin({0, 1}, {134, -4}, {410, 32});
    panel.nameTxt = name;
    // The last two parameters are references to fields of SkillPanel, so each call both builds a
    // line and connects it. The icon sits 10 lower than the slider to be centred on it: (48 - 28)
    // / 2 = 10.
    const auto add = [&](const char* title, const char* icon, float y, Ref<Slider>& value, Ref<Text>& number) {
        Picture(row, std::string(title) + "Icon", Glyph(icon)).GetRect().Pin({0, 1}, {134, y - 10}, {28, 28});
        Slider& slider = MakeSlider(row, title, 0, 1000);
        slider.GetComponent<CanvasRect>()->Pin({0, 1}, {172, y}, {300, 48});
        slider.SetWholeNumbers(true);
        value = slider;
        Text& text = Label(row, std::string(title) + "Number", "0", 22);
        text.GetRect().Pin({0, 1}, {480, y}, {70, 48});
        number = text;
    };
    add("Health", "heart", -34, panel.sliderHp, panel.txtHp);
    add("Damage", "melee", -80, panel.sliderDmg, panel.txtDmg);
    return &row;
}

// AddSkills loads the row by this name.
const ResourceMaker<GameObject> skillRow("Menu/SkillRow", MakeSkillRow);

// Adds buttons for new things beside the title. They hide themselves if there is no editor for them.
void AddModButtons(GameObject& panel) {
    // The buttons are placed from the right edge to the left, so the first in the list stands
    // furthest right. A step of 216 is the width of 204 and a gap of 12: -32, -248, -464.
    float x = -32;
    for (const auto& [type, text] :
         {std::pair("weapon", "New weapon"), {"allies", "New ally"}, {"enemies", "New enemy"}}) {
        Button& button = BigButton(panel, std::string("Add_") + type, text, Glyph("plus"));
        button.GetComponent<CanvasRect>()->Pin({1, 1}, {x, -24}, {204, 72});
        button.transform.Find("Label")->GetComponent<Text>()->SetFontSize(21);
        button.gameObject.AddComponent<AddModButton>().typeOfMod = type;
        x -= 216;
    }
}

void AddSkills(MainPanelManager& panels) {
    GameObject& panel = MenuPanel(panels, "Editors", "How strong they are");
    // Unlike the maps, the rows of this panel are not made here. The SkillEditor below gets the
    // categories, the row template and the grid as their parent, and no defaultSelected is set.
    panel.AddComponent<EditorsPanel>();
    AddModButtons(panel);
    ScrollView& view = MakeScrollView(panel, "SkillList");
    view.GetComponent<CanvasRect>()->Stretch(32, 16, 32, 112);
    view.content->GetComponent<VerticalLayout>()->controlsHeight = true;
    CanvasRect& grid = Place(view.content->gameObject, "Grid");
    auto& layout = grid.gameObject.AddComponent<GridLayout>();
    layout.cellSize = {560, 132};
    layout.spacing = layout.rowSpacing = 16;
    layout.alignment = {0.5f, 1};
    grid.gameObject.AddComponent<SizeFitter>();
    auto& editor = panel.AddComponent<SkillEditor>();
    editor.categories = {ChapterType::Enemies, ChapterType::Allies, ChapterType::Vorlims};
    editor.skillPanelPrefab = Resources().Load<GameObject>("Menu/SkillRow");
    editor.defaultParent = grid.transform;
}

// --- Windows ---

void AddAgeQuestion(GameObject& menu) {
    GameObject& popup = Place(menu, "AgePopup").gameObject;
    popup.GetComponent<CanvasRect>()->Stretch();
    Image& window = Window(popup, "AgeWindow", "How old are you?", {620, 400});
    // The plate's parent, not the plate, gets the group and the AlphaSwitcher, so that everything
    // below that parent fades together. AgePopup itself sits one level further up, on the popup.
    GameObject& content = *window.gameObject.Parent();
    content.AddComponent<CanvasGroup>();
    // Starts with the lowest value of the slider below.
    Text& age = Label(window.gameObject, "Age", "0", 72);
    age.GetRect().Pin(top, {0, -92}, {300, 96});
    age.color = Accent;
    Slider& slider = MakeSlider(window.gameObject, "AgeSlider", 0, 100);
    slider.GetComponent<CanvasRect>()->Pin(middle, {0, -28}, {500, 64});
    Button& confirm = BigButton(window.gameObject, "AgeConfirmButton", "That's me", nullptr, Accent);
    confirm.GetComponent<CanvasRect>()->Pin(bottom, {0, 28}, {300, 80});
    auto& fade = content.AddComponent<AlphaSwitcher>();
    popup.AddComponent<AgePopup>([&](AgePopup& question) {
        question._content = content;
        question._ageSlider = slider;
        question._ageText = age;
        question._confirmButton = confirm;
        question._alphaSwitcher = fade;
    });
}

GameObject* MakeRedeemWindow() {
    GameObject& root = GameObject::CreateTemplate("RedeemCode");
    root.AddComponent<CanvasRect>();
    // The window has a canvas of its own, because RedeemCode::Show creates it on demand and apart
    // from the menu's canvas.
    root.AddComponent<Canvas>().sortingOrder = 40;
    Image& window = Window(root, "Shade", "Got a gift code?", {640, 380});
    AppearSoftly(*window.gameObject.Parent(), 0);
    GameObject& plate = window.gameObject;
    // Both views cover the whole plate, so only one may be visible at a time. RedeemCode::Start
    // shows the entry and hides the success, and TryRedeem swaps them.
    const auto addView = [&](const char* name) -> GameObject& {
        CanvasRect& view = Place(plate, name);
        view.Stretch();
        return view.gameObject;
    };
    GameObject& entry = addView("Entry");
    InputField& field = MakeInputField(entry, "CodeInput", "Type it here");
    field.GetComponent<CanvasRect>()->Pin(middle, {0, 20}, {480, 76});
    field.characterLimit = 32;
    Button& get = BigButton(entry, "RedeemButton", "Get it", Glyph("gift"), Accent);
    get.GetComponent<CanvasRect>()->Pin(bottom, {0, 32}, {300, 80});
    field.confirm = get;
    GameObject& success = addView("Success");
    Text& amount = Title(success, "Amount", "+0", 88);
    amount.GetRect().Pin(middle, {0, 6}, {480, 110});
    amount.color = Accent;
    Label(success, "Text", "coins are yours", 28).GetRect().Pin(middle, {0, -70}, {480, 40});
    // Belongs to the plate and not to one of the views, so it stays there when they are swapped.
    Button& close = IconButton(plate, "RedeemCloseButton", Glyph("close"));
    close.GetComponent<CanvasRect>()->Pin({1, 1}, {20, 20}, {68, 68});
    auto& code = root.AddComponent<RedeemCode>();
    code._windowRoot = entry;
    code._successRoot = success;
    code._codeInputField = field;
    code._successRewardLabel = amount;
    code._getButton = get;
    code._closeButton = close;
    return &root;
}

// RedeemCode::Show loads the window by this name, so both have to change together.
const ResourceMaker<GameObject> redeemWindow("RedeemCode", MakeRedeemWindow);

// --- All of it ---

void BuildMenu(Scene&) {
    BuildMenuBackdrop();
    Canvas& canvas = CreateCanvas("MainMenu", 10);
    GameObject& menu = canvas.gameObject;
    CanvasRect& defaultHome = Place(menu, "DefaultHome");
    defaultHome.Stretch();
    CanvasRect& managers = Place(menu, "Panels");
    auto& panels = managers.gameObject.AddComponent<MainPanelManager>();
    // MenuPanel enters the other panels in this list, but the home panel is not made by it and
    // needs its entry by hand.
    panels.panels.push_back({"Home", defaultHome.gameObject, {}, {}});
    panels.settingsHelper = true;
    AddMaps(panels);
    AddSettings(panels);
    AddSkills(panels);
    AddAgeQuestion(menu);
    AddArenaOffer(menu);
    AddSquidGamePopup(menu);
    auto& main = menu.AddComponent<MainMenu>();
    main._defaultHomePanel = defaultHome.gameObject;
    main.panelManager = panels;
    // Builds a screen only if none exists yet. Otherwise main.loadScreen stays unset here.
    if (!LoadScreen::Instance()) main.loadScreen = BuildLoadScreen();

    GameObject& services = GameObject::Create("MenuServices");
    services.AddComponent<NewMarksManager>();
    services.AddComponent<ButtonPressTracker>();
    // The two review managers count differently, one by days and one by openings of the menu. They
    // share the saved mark and the flag in the base class, so they do not both ask at once.
    services.AddComponent<MyReviewManager>();
    services.AddComponent<TarnwickOnline::MyReviewManager>();
}

const SceneBuilder menu("MainMenu", 100, "Menu", BuildMenu);

}  // namespace

}  // namespace game
