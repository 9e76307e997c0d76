// The multiplayer window in the main menu, with its popups.
#include <algorithm>

#include "core/Glyphs.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Scenes.h"
#include "engine/data/Resources.h"
#include "engine/platform/Platform.h"
#include "engine/render/Palette.h"
#include "menu/MapTile.h"
#include "menu/MenuKit.h"
#include "online/lobby/MultiplayerWindow.h"
#include "online/lobby/MultiplayerWindowModule_Create.h"
#include "online/lobby/MultiplayerWindowModule_Lobby.h"
#include "online/lobby/MultiplayerWindowModule_Servers.h"
#include "online/lobby/MultiplayerWindowPopup_Password.h"
#include "online/lobby/MultiplayerWindowServerItem.h"
#include "online/lobby/MultiplayerWindowServerMap.h"
#include "online/lobby/RegionSwitcher.h"
#include "online/session/RegionDropdownView.h"

namespace game::TarnwickOnline {

namespace {

using namespace Widgets;
using namespace MenuKit;

constexpr float headHeight = 176;  // canvas units, including the tabs

// --- Templates ---

GameObject* MakeServerItem() {
    GameObject& row = GameObject::CreateTemplate("MultiplayerWindowServerItem");
    auto& rect = row.AddComponent<CanvasRect>();
    rect.SetAnchors({0, 1}, {1, 1});
    rect.SetPivot(Top);
    rect.SetSizeDelta({0, MultiplayerWindowModule_Servers::RowStep - 12});
    auto& item = row.AddComponent<MultiplayerWindowServerItem>();
    Image& plate = GivePlate(row, Color::White, 16);
    item._background = plate;
    item._button = row.AddComponent<Button>();
    item._button->pressedScale = 0.98f;
    item._preview = Picture(row, "Preview", nullptr);
    item._preview->GetRect().Pin({0, 0.5f}, {10, 2}, {106, 60});
    const auto addText = [&](const char* name, float size, Vector2 place, Vector2 room, Vector2 alignment) {
        Text& text = Label(row, name, "", size, alignment);
        text.GetRect().SetAnchors({place.x, 0.5f}, {place.x, 0.5f});
        text.GetRect().SetPivot({0, 0.5f});
        text.GetRect().SetAnchoredPosition({place.x == 0 ? 130.0f : 0, place.y});
        text.GetRect().SetSizeDelta(room);
        text.smallestSize = 14;
        return Ref<Text>(text);
    };
    item._name = addText("Name", 26, {0, 2}, {460, 44}, {0, 0.5f});
    item._gameMode = addText("GameMode", 22, {0.54f, 14}, {200, 28}, {0, 0.5f});
    item._mapName = addText("MapName", 20, {0.54f, -12}, {200, 26}, {0, 0.5f});
    item._mapName->color = {1, 1, 1, 0.65f};
    item._players = addText("Players", 26, {0.86f, 2}, {110, 44}, {0, 0.5f});
    Picture(row, "PlayersIcon", Glyph("friends")).GetRect().Pin({0.86f, 0.5f}, {-28, 2}, {34, 34});
    Image& lock = Picture(row, "Lock", Glyph("lock"));
    lock.GetRect().Pin({0.77f, 0.5f}, {0, 2}, {32, 32});
    lock.color = Accent;
    item._lock = lock.gameObject;
    return &row;
}

GameObject* MakeServerMap() {
    GameObject& tile = GameObject::CreateTemplate("MultiplayerWindowServerMap");
    tile.AddComponent<CanvasRect>();
    auto& item = tile.AddComponent<MultiplayerWindowServerMap>();
    GivePlate(tile, Key, 16);
    item._preview = Picture(tile, "Preview", nullptr);
    item._preview->GetRect().Stretch(8, 44, 8, 8);
    item._name = Label(tile, "Name", "", 22);
    item._name->GetRect().SetAnchors({0, 0}, {1, 0});
    item._name->GetRect().SetPivot(Bottom);
    item._name->GetRect().SetAnchoredPosition({0, 8});
    item._name->GetRect().SetSizeDelta({-16, 34});
    item._name->smallestSize = 14;
    Image& frame = Picture(tile, "Chosen", FrameSprite());
    frame.type = Image::Type::Sliced;
    frame.preserveAspect = false;
    frame.color = Accent;
    frame.GetRect().Stretch(-2, 0, -2, -2);
    item._toggle = tile.AddComponent<Toggle>([&](Toggle& toggle) { toggle.checkmark = frame; });
    item._markNew = Badge(tile);
    tile.GetTransform().Find("NewBadge")->GetComponent<CanvasRect>()->SetAnchoredPosition({-42, -24});
    return &tile;
}

const ResourceMaker<GameObject> serverItem("Prefabs/UI/MultiplayerWindowServerItem", MakeServerItem);
const ResourceMaker<GameObject> serverMap("Prefabs/UI/MultiplayerWindowServerMap", MakeServerMap);

// --- Parts of the window ---

bool IsOffered(GameMode mode) {
    return std::ranges::any_of(Configuration::Data().Maps, [&](auto& map) { return map.IsOfferedIn(mode); });
}

// Adds a tab with its button. Only the ground fades while another tab is open, so that the name can always be read.
Button& AddTab(GameObject& row, const char* name, const char* text, const char* icon, float x,
               std::vector<MultiplayerWindow::TabPreset>& tabs) {
    CanvasRect& place = Place(row, name);
    place.Pin({0, 0.5f}, {x, 0}, {212, 64});
    place.gameObject.AddComponent<Image>().color = Color::Clear;
    CanvasRect& ground = Place(place.gameObject, "Ground");
    ground.Stretch();
    Image& holder = Panel(ground.gameObject, "Holder", Color::White, 16);
    holder.GetRect().Stretch();
    holder.isTarget = false;
    Text& arrow = Label(ground.gameObject, "Arrow", "\u25BE", 34);
    arrow.GetRect().Pin(Bottom, {0, -26}, {40, 36});
    arrow.color = {0.6436348f, 0.4117647f, 1};
    Picture(place.gameObject, "Icon", Glyph(icon)).GetRect().Pin({0, 0.5f}, {18, 0}, {32, 32});
    Text& label = Title(place.gameObject, "Label", text, 24);
    label.SetAlignment({0, 0.5f});
    label.GetRect().Stretch(60, 0, 8, 0);
    label.smallestSize = 14;
    tabs.push_back({holder, arrow.gameObject, ground.gameObject.AddComponent<CanvasGroup>()});
    tabs.back().Select(false);
    return place.gameObject.AddComponent<Button>();
}

CanvasRect& AddTabRow(GameObject& parent) {
    CanvasRect& row = Place(parent, "Tabs");
    row.SetAnchors({0, 1}, {1, 1});
    row.SetPivot(Top);
    row.SetAnchoredPosition({0, -96});
    row.SetSizeDelta({-2 * Gap, 64});
    return row;
}

// Adds the area below the tabs.
CanvasRect& AddContents(GameObject& parent, const char* name) {
    CanvasRect& contents = Place(parent, name);
    contents.Stretch(Gap, Gap, Gap, headHeight);
    return contents;
}

void AddMode(GameObject& grid, GameMode mode, ToggleGroup& group, MultiplayerWindow& window) {
    const ModeOffer* offer = OfferOf(mode);
    Image& card = Plate(grid, std::string(NameOf(mode)), offer ? *PaletteColor(offer->color) : Key);
    if (offer)
        Picture(card.gameObject, "Picture", MapPicture(std::string(offer->picture))).GetRect().Stretch(10, 62, 10, 10);
    Title(card.gameObject, "Label", LabelOf(mode), 30).GetRect().Pin(Bottom, {0, 10}, {340, 48});
    Image& frame = Picture(card.gameObject, "Chosen", FrameSprite());
    frame.type = Image::Type::Sliced;
    frame.preserveAspect = false;
    frame.color = Accent;
    frame.GetRect().Stretch(-5, -2, -5, -5);
    Toggle& toggle = card.gameObject.AddComponent<Toggle>([&](Toggle& made) { made.checkmark = frame; });
    toggle.SetGroup(&group);
    card.gameObject.SetActive(IsOffered(mode));
    window._lobbyModes.push_back(toggle);
}

void AddLobbyMenu(GameObject& plate, MultiplayerWindow& window) {
    CanvasRect& place = Place(plate, "LobbyMenu");
    place.Stretch();
    auto& lobby = place.gameObject.AddComponent<MultiplayerWindowModule_Lobby>();
    window._lobbyMenu = lobby;
    GameObject& tabs = AddTabRow(place.gameObject).gameObject;
    const auto addTab = [&](const char* name, const char* text, const char* icon) -> Button& {
        const int number = int(window._lobbyTabs.size());
        Button& button = AddTab(tabs, name, text, icon, float(number) * 228, window._lobbyTabs);
        button.OnClick.Add(window, [&window, number] { window.ChangeMenuTab(number); });
        return button;
    };
    addTab("MultiplayerModesTab", "Modes", "play");
    addTab("MultiplayerRoomsTab", "All rooms", "friends");
    addTab("MultiplayerTeamsTab", "Teams", "aim").gameObject.SetActive(IsOffered(GameMode::Shooter5x5));

    GameObject& panel = AddContents(place.gameObject, "ModesPanel").gameObject;
    window._lobbyModesPanel = panel;
    CanvasRect& kelvary = Place(panel, "KelvaryPanel");
    kelvary.Stretch(0, 100, 0, 0);
    lobby._kelvaryPanel = kelvary.gameObject;
    auto& grid = kelvary.gameObject.AddComponent<GridLayout>();
    const auto offered = std::ranges::count_if(EnumValues<GameMode>(), IsOffered);
    grid.cellSize = {offered > 6 ? 214.0f : 368.0f, offered > 3 ? 172.0f : 268.0f};  // two rows at most
    grid.spacing = grid.rowSpacing = 20;
    grid.top = offered > 3 ? 8 : 40;
    grid.alignment = {0.5f, 1};
    auto& group = kelvary.gameObject.AddComponent<ToggleGroup>();
    for (GameMode mode : EnumValues<GameMode>()) AddMode(kelvary.gameObject, mode, group, window);
    CanvasRect& teams = Place(panel, "TeamsPanel");
    teams.Stretch(0, 100, 0, 0);
    teams.gameObject.SetActive(false);
    lobby._modesPanel = teams.gameObject;
    Image& battle = Picture(teams.gameObject, "Picture", MapPicture("School"));
    battle.GetRect().Pin(Middle, {0, 20}, {480, 270});
    Title(teams.gameObject, "Label", LabelOf(GameMode::Shooter5x5), 36).GetRect().Pin(Bottom, {0, 0}, {600, 48});
    Button& play = BigButton(panel, "MultiplayerPlayButton", "Play", Glyph("play"), Accent);
    RectOf(play).Pin(Bottom, {0, 0}, {360, 84});
    play.OnClick.Add(window, &MultiplayerWindow::StartMode);
    place.gameObject.SetActive(false);
}

void AddServers(GameObject& plate, MultiplayerWindow& window) {
    GameObject& place = AddContents(plate, "Servers").gameObject;
    ScrollView& list = MakeScrollView(place, "ServerList");
    RectOf(list).Stretch();
    list.content->GetComponent<VerticalLayout>()->SetEnabled(false);  // MultiplayerWindowModule_Servers places the rows
    Text& empty = Label(place, "Empty", "", 30);
    empty.GetRect().Stretch();
    auto& servers = place.AddComponent<MultiplayerWindowModule_Servers>();
    servers._list = list;
    servers._itemsRoot = list.content;
    servers._emptyHint = empty.gameObject;
    servers._serverItemsColors = {Key, Color(0.25f, 0.27f, 0.42f)};
    window._modules.Servers = servers;
    place.SetActive(false);
}

void AddForm(GameObject& place, MultiplayerWindowModule_Create& create, MultiplayerWindow& window) {
    Image& form = Plate(place, "Form", Key, 20);
    form.GetRect().SetAnchors({1, 0}, {1, 1});
    form.GetRect().SetPivot({1, 0.5f});
    form.GetRect().SetAnchoredPosition({});
    form.GetRect().SetSizeDelta({380, 0});
    GameObject& parent = form.gameObject;
    Title(parent, "Title", "A room of your own", 26).GetRect().Pin(Top, {0, -12}, {340, 40});
    const auto addWarning = [&](const char* name, const char* text, float y) {
        Text& warning = Label(parent, name, text, 18, {0, 0.5f});
        warning.color = {1, 0.62f, 0.5f};
        warning.GetRect().Pin(Top, {0, y}, {332, 26});
        warning.smallestSize = 12;
        return Ref<GameObject>(warning.gameObject);
    };
    InputField& name = MakeInputField(parent, "ServerNameField", "Its name");
    RectOf(name).Pin(Top, {0, -60}, {340, 64});
    name.characterLimit = MultiplayerWindowModule_Create::LongestName;
    name.OnValueChanged.Add(create, [&create](const std::string&) { create.RedrawCreateButton(); });
    // Tapping a map plays there as long as the room has no name. On the chosen map the tap would only switch it off.
    name.OnEndEdit.Add(create, [&create](const std::string&) {
        if (!create.IsNamed()) create._rootToggleGroup->SetAllOff();
    });
    create._serverNameField = name;
    create._nameWarning = addWarning("NameWarning", "At least 3 letters, and not just 5 digits", -126);
    create._mapWarning = addWarning("MapWarning", "Choose a map for your room", -126);

    const auto addSwitch = [&](const char* object, const char* text, float y, Ref<Toggle>& toggle) -> GameObject& {
        CanvasRect& row = Place(parent, std::string(object) + "Row");
        row.Pin(Top, {0, y}, {340, 64});
        Label(row.gameObject, "Title", text, 24, {0, 0.5f}).GetRect().Stretch(4, 0, 100, 0);
        toggle = MakeSwitch(row.gameObject, object);
        RectOf(*toggle).Pin({1, 0.5f}, {0, 0}, {96, 64});
        return row.gameObject;
    };
    addSwitch("PrivateSwitch", "With a password", -154, create._isPrivateServerCheck);
    create._isPrivateServerCheck->OnValueChanged.Add(create, &MultiplayerWindowModule_Create::ChangeIsPrivateStatus);
    InputField& password = MakeInputField(parent, "ServerPasswordField", "Password");
    RectOf(password).Pin(Top, {0, -220}, {340, 64});
    password.characterLimit = MultiplayerWindowModule_Create::LongestName;
    password.OnValueChanged.Add(create, [&create](const std::string&) { create.RedrawCreateButton(); });
    create._serverPasswordField = password;
    create._passwordRow = password.gameObject;
    create._passwordWarning = addWarning("PasswordWarning", "Type a password", -286);
    create._withBotsRow = addSwitch("BotsSwitch", "With bots", -308, create._withBots);

    Button& make = BigButton(parent, "CreateServerButton", "Create", Glyph("plus"), Accent);
    RectOf(make).Pin(Bottom, {0, 20}, {340, 76});
    make.OnClick.Add(create, &MultiplayerWindowModule_Create::CreateServer);
    if (Platform().Setting("defaultRoomPassword").empty()) return;
    Button& usual = MakeButton(parent, "CreateDefaultServerButton", "Default room");
    RectOf(usual).Pin(Bottom, {0, 104}, {340, 48});
    usual.OnClick.Add(create, &MultiplayerWindowModule_Create::CreateDefaultServer);
    window.createDefaultServerButton = usual.gameObject;
}

void AddModes(GameObject& plate, MultiplayerWindow& window) {
    GameObject& modes = Place(plate, "Modes").gameObject;
    modes.GetComponent<CanvasRect>()->Stretch();
    window._modes = modes;
    GameObject& tabs = AddTabRow(modes).gameObject;
    Button& back = IconButton(tabs, "MultiplayerBackButton", Glyph("back"));
    RectOf(back).Pin({0, 0.5f}, {0, 0}, {72, 64});
    back.OnClick.Add(window, &MultiplayerWindow::BackToLobbyMenu);
    window.menu = back.gameObject;
    const auto addTab = [&](const char* name, const char* text, const char* icon, MultiplayerWindow::TabType tab) {
        AddTab(tabs, name, text, icon, 96 + float(tab) * 228, window._tabs).OnClick.Add(window, [&window, tab] {
            window.SetTab(tab);
        });
    };
    addTab("ServersTab", "Rooms", "friends", MultiplayerWindow::TabType::Servers);
    addTab("CreateTab", "New room", "plus", MultiplayerWindow::TabType::Create);

    GameObject& place = AddContents(modes, "Create").gameObject;
    auto& create = place.AddComponent<MultiplayerWindowModule_Create>();
    window._modules.Create = create;
    Text& title = Label(place, "MapsTitle", "", 24, {0, 0.5f});
    title.GetRect().Pin(UpperLeft, {4, 0}, {600, 36});
    create._mapsTitle = title;
    ScrollView& view = MakeScrollView(place, "MapList");
    RectOf(view).Stretch(0, 0, 396, 40);
    view.content->GetComponent<VerticalLayout>()->controlsHeight = true;
    CanvasRect& maps = Place(view.content->gameObject, "Maps");
    auto& grid = maps.gameObject.AddComponent<GridLayout>();
    grid.cellSize = {244, 178};
    grid.spacing = grid.rowSpacing = 16;
    grid.top = grid.left = 4;
    maps.gameObject.AddComponent<SizeFitter>();
    create._mapsRoot = maps.transform;
    create._rootToggleGroup = maps.gameObject.AddComponent<ToggleGroup>();
    create._rootToggleGroup->allowsAllOff = true;
    AddForm(place, create, window);
    place.SetActive(false);
    modes.SetActive(false);
}

GameObject& AddWindow(GameObject& root, MultiplayerWindow& window) {
    Image& shade = Cover(root, "Window");
    Image& plate = Plate(shade.gameObject, "Plate", Board, 28);
    plate.GetRect().SetSizeDelta({1216, 680});
    Button& close = IconButton(plate.gameObject, "MultiplayerCloseButton", Glyph("close"));
    RectOf(close).Pin(UpperRight, {-Gap, -16}, {72, 68});
    close.OnClick.Add(window, [&window] { window.Hide(); });
    Text& title = Title(plate.gameObject, "Title", "Multiplayer");
    title.SetAlignment({0, 0.5f});
    title.GetRect().Pin(UpperLeft, {Gap + 4, -18}, {560, 64});
    CanvasRect& region = Place(plate.gameObject, "Region");
    region.Pin(UpperRight, {-Gap - 92, -18}, {236, 64});
    RectOf(RegionDropdownView::Build(region.gameObject)).Stretch();
    auto& fade = region.gameObject.AddComponent<CanvasGroup>();
    region.gameObject.AddComponent<RegionSwitcher>([&](RegionSwitcher& switcher) { switcher.canvasGroup = fade; });
    AddLobbyMenu(plate.gameObject, window);
    AddModes(plate.gameObject, window);
    AddServers(plate.gameObject, window);
    return shade.gameObject;
}

// --- Popups ---

// Adds a popup that says what the player waits for.
Image& AddWaiting(GameObject& root, const char* name, const char* text, float height) {
    Image& plate = Window(root, name, text, {560, height});
    Spinner(plate.gameObject, "Spinner", 88).SetAnchoredPosition({0, height / 2 - 150});
    return plate;
}

Image& AddMessage(GameObject& root, MultiplayerWindow& window, const char* name, const char* title, const char* text) {
    Image& plate = Window(root, name, title, {680, 340});
    Label(plate.gameObject, "Text", text, 28).GetRect().Pin(Middle, {0, 14}, {600, 110});
    Button& close = BigButton(plate.gameObject, std::string(name) + "Button", "OK", nullptr, Accent);
    RectOf(close).Pin(Bottom, {0, 28}, {240, 80});
    close.OnClick.Add(window, &MultiplayerWindow::HideAllPopups);
    return plate;
}

void AddPassword(GameObject& root, MultiplayerWindow& window) {
    Image& plate = Window(root, "Password", "This room has a password", {680, 360});
    auto& popup = plate.gameObject.Parent()->AddComponent<MultiplayerWindowPopup_Password>();
    InputField& field = MakeInputField(plate.gameObject, "PasswordField", "Type it here");
    RectOf(field).Pin(Middle, {0, 30}, {520, 76});
    field.characterLimit = MultiplayerWindowModule_Create::LongestName;
    Text& wrong = Label(plate.gameObject, "WrongPassword", "That is not the password.", 24);
    wrong.color = {1, 0.62f, 0.5f};
    wrong.GetRect().Pin(Middle, {0, -34}, {520, 36});
    Button& join = BigButton(plate.gameObject, "PasswordJoinButton", "Join", nullptr, Accent);
    RectOf(join).Pin(Bottom, {0, 28}, {260, 80});
    join.OnClick.Add(popup, &MultiplayerWindowPopup_Password::CheckPassword);
    field.confirm = join;
    Button& close = IconButton(plate.gameObject, "PasswordCloseButton", Glyph("close"));
    RectOf(close).Pin(UpperRight, {20, 20}, {68, 68});
    close.OnClick.Add(popup, &MultiplayerWindowPopup_Password::Hide);
    popup._passwordField = field;
    popup._wrongPasswordTitle = wrong.gameObject;
    window.Popups.Password = popup;
}

void AddPopups(GameObject& root, MultiplayerWindow& window) {
    const auto shadeOf = [](Image& plate) { return Ref<GameObject>(plate.gameObject.Parent()); };
    AddPassword(root, window);
    window.Popups.ServersFull =
        shadeOf(AddMessage(root, window, "ServersFull", "Multiplayer", "All rooms are full. Try again in a moment."));
    Image& update =
        AddMessage(root, window, "NeedUpdate", "There is a new version", "You need it to play with others.");
    RectOf(*update.transform.Find("NeedUpdateButton")->GetComponent<Button>()).Pin(Bottom, {-140, 28}, {240, 80});
    Button& get = BigButton(update.gameObject, "UpdateButton", "Get it", nullptr, Accent);
    RectOf(get).Pin(Bottom, {140, 28}, {240, 80});
    get.OnClick.Add(window, &MultiplayerWindow::UpdateApp);
    window.Popups.NeedUpdate = shadeOf(update);
    Image& connecting = AddWaiting(root, "Connecting", "Connecting", 340);
    Button& cancel = BigButton(connecting.gameObject, "ConnectingCancelButton", "Cancel");
    RectOf(cancel).Pin(Bottom, {0, 28}, {240, 72});
    cancel.OnClick.Add(window, [&window] { window.Hide(); });
    window.Popups.Connecting = shadeOf(connecting);
    window.Popups.RegionSwitching = shadeOf(AddWaiting(root, "RegionSwitching", "Changing region", 240));
    window.Popups.LoadingMap = shadeOf(AddWaiting(root, "LoadingMap", "Joining the room", 240));
    Image& error = AddMessage(root, window, "ConnectionError", "Multiplayer", "");
    window.connectionErrorText = error.transform.Find("Text")->GetComponent<Text>();
    window.Popups.ConnectionError = shadeOf(error);
}

void BuildWindow(Scene&) {
    GameObject& root = CreateCanvas("MultiplayerWindow", 45).gameObject;
    auto& window = root.AddComponent<MultiplayerWindow>();
    window._window = AddWindow(root, window);
    AddPopups(root, window);
    window.HideAllPopups();
    window.Popups.LoadingMap->SetActive(false);
    window._window->SetActive(false);
}

const SceneBuilder builder("MainMenu", 200, "MultiplayerWindow", BuildWindow);

}  // namespace

}  // namespace game::TarnwickOnline
