// The lobby's scene: a stage with places for five, and its three windows.
#include <cmath>

#include "actors/ActorAnimators.h"
#include "core/Glyphs.h"
#include "engine/audio/AudioListener.h"
#include "engine/base/Clock.h"
#include "engine/base/Scenes.h"
#include "engine/data/Resources.h"
#include "engine/render/Environment.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "menu/MapTile.h"
#include "menu/MenuKit.h"
#include "online/lobby/MultiplayerLobbyAdaptiveGridLayout.h"
#include "online/lobby/MultiplayerLobbyManager.h"
#include "online/lobby/MultiplayerLobbyMapSelectionViewportAutoSize.h"
#include "online/lobby/MultiplayerLobbyMapSelector.h"
#include "online/lobby/MultiplayerLobbyNetworkPlayer.h"
#include "online/lobby/MultiplayerLobbyPresentation.h"
#include "online/lobby/MultiplayerLobbyPublicRoomItemView.h"
#include "online/lobby/MultiplayerLobbySceneUi.h"
#include "online/session/AskBeforeLeaving.h"
#include "online/session/AvatarLooks.h"

namespace game::TarnwickOnline {

namespace {

using namespace Widgets;
using namespace MenuKit;

constexpr Vector3 places[] = {
    {0, 0.48f, -1.2f}, {-1.75f, 0.48f, -0.5f}, {1.75f, 0.48f, -0.5f}, {-3.35f, 0.48f, 0.5f}, {3.35f, 0.48f, 0.5f}};

// --- The players ---

void AddNamePlate(GameObject& figure, MultiplayerLobbyPlayerPreview& preview) {
    GameObject& plate = CreateCanvasObject("Name Plate Position", &figure.GetTransform());
    plate.GetTransform().SetLocalPose({0, 2.14f, 0}, Quaternion::Euler(0, 180, 0));  // faces the camera
    plate.GetTransform().SetLocalScale(Vector3::One * 0.0025f);
    plate.GetComponent<CanvasRect>()->SetSizeDelta({560, 128});
    plate.AddComponent<Canvas>().inWorld = true;
    Image& ground = Panel(plate, "Ground", PanelColor, 48);
    ground.GetRect().SetSizeDelta({560, 116});
    Text& name = Label(ground.gameObject, "Name", "", 72);
    name.GetRect().Stretch(28, 0, 28, 0);
    TextStyle style = name.Style();
    style.wraps = false;
    name.SetStyle(style);
    name.smallestSize = 20;
    Image& ready = Picture(plate, "Ready", DiscSprite());
    ready.color = *PaletteColor("green");
    ready.GetRect().SetSizeDelta({150, 150});
    ready.GetRect().SetAnchoredPosition({0, 136});
    Picture(ready.gameObject, "Icon", Glyph("check")).GetRect().Stretch(24, 24, 24, 24);
    preview._namePlateRoot = plate.GetTransform();
    preview._playerNameText = name;
    preview._readyCheckmark = ready.gameObject;
}

// Makes the body and skins of a player's avatar, without its abilities.
GameObject& MakeFigure(const char* name) {
    GameObject& figure = GameObject::CreateTemplate(name);
    GameObject& body = figure.AddChild("Body");
    BuildHumanoid(LooksOfTeam("blue"), body);
    auto& preview = figure.AddComponent<MultiplayerLobbyPlayerPreview>();
    auto& skins = AddCharacterSkins(body, "blue");
    skins.room = 1.96f;  // metres up to the name plate
    preview._skinLoaders = {skins};
    preview._previewIdleAnimator = body.AddComponent<Animator>();
    preview._previewIdleAnimator->SetController(PersonAnimator());
    AddNamePlate(figure, preview);
    return figure;
}

GameObject* MakeAvatar() {
    GameObject& avatar = MakeFigure("MultiplayerLobbyPlayer");
    avatar.AddComponent<NetworkView>([](NetworkView& view) {
        view.isFixed = true;
        view.streaming = false;
    });
    avatar.AddComponent<MultiplayerLobbyNetworkPlayer>()._preview =
        avatar.GetComponent<MultiplayerLobbyPlayerPreview>();
    return &avatar;
}

const ResourceMaker<GameObject> avatar("Network/MultiplayerLobbyPlayer", MakeAvatar);
const ResourceMaker<GameObject> preview("Lobby/PlayerPreview", [] { return &MakeFigure("PlayerPreview"); });

// --- The stage ---

void PutModel(const char* model, Vector3 place, float yaw = 0, float scale = 1) {
    GameObject& object = GameObject::Create(model);
    object.GetTransform().SetPosition(place);
    object.GetTransform().SetRotation(Quaternion::Euler(0, yaw, 0));
    BuildModel(model, object, {.colors = {}, .scale = scale, .colliders = false});
}

void BuildStage() {
    auto& sky = GameObject::Create("Sky").AddComponent<Environment>();
    sky.skyHorizon = {0.42f, 0.68f, 0.95f};
    sky.fogDensity = 0.004f;
    sky.towardsSun = {-0.5f, 0.75f, -0.6f};  // lights the players' faces
    PutModel("lobby/stage", {}, 180);
    PutModel("lobby/meadow", {});
    PutModel("oak", {-9.5f, 0, 7}, 20, 1.1f);
    PutModel("oak", {10.5f, 0, 9}, 80, 1.2f);
    PutModel("tree", {10.2f, 0, 5.5f}, 40);
    PutModel("tree", {-12.5f, 0, 12}, 10, 1.2f);
    PutModel("fir", {-7.4f, 0, 10}, 0, 1.1f);
    PutModel("fir", {14, 0, 14}, 30, 1.4f);
    PutModel("fir", {6.8f, 0, 12}, 50, 1.2f);
    PutModel("flag", {-6.4f, 0, 3.4f}, 0, 1.2f);
    PutModel("flag", {6.4f, 0, 3.4f}, 0, 1.2f);
    for (int i = 0; i < 60; ++i) {  // small things round the stage
        static constexpr const char* models[] = {"tuft", "flower", "tuft",      "poppy",
                                                 "bush", "tuft",   "sunflower", "stones"};
        const float angle = float(i) * 2.399f, distance = 6.6f + float(i * 7 % 11) * 0.55f;
        if (std::cos(angle) * distance < -3) continue;  // nothing stands before the camera
        PutModel(models[i % 8], {std::sin(angle) * distance, 0, std::cos(angle) * distance}, angle * 57);
    }
}

Transform& PutView(const char* name, Vector3 place, Vector3 angles) {
    GameObject& view = GameObject::Create(name);
    view.GetTransform().SetPose(place, Quaternion::Euler(angles));
    return view.GetTransform();
}

// Shows as much of the stage on narrow screens as on wide ones.
class StageCamera : public Component {
public:
    void Update() override {
        auto& camera = *GetComponent<Camera>();
        const Vector2 screen = camera.PictureSize();
        if (screen.y <= 0) return;
        constexpr float wide = 16.0f / 9, usual = 38;  // degrees from bottom to top
        const float aspect = std::min(screen.x / screen.y, wide);
        camera.fieldOfView = 2 * RadiansToDegrees * std::atan(std::tan(usual / 2 * DegreesToRadians) * wide / aspect);
    }
};

void BuildCamera(MultiplayerLobbyPresentation& presentation) {
    GameObject& eyes = GameObject::Create("Camera");
    eyes.SetTag("MainCamera");
    presentation._lobbyCamera = eyes.AddComponent<Camera>();
    eyes.AddComponent<AudioListener>();
    eyes.AddComponent<StageCamera>();
    presentation._lobbyViewTransform = PutView("LobbyView", {0.1f, 1.9f, -6.6f}, {3, 0, 0});
    presentation._roomViewTransform = PutView("RoomView", {0, 2.2f, -9}, {3.2f, 0, 0});
    // The snail's house and the moth's wings are on their backs, so that these skins are shown from the side.
    constexpr float aside = 52;  // degrees round the player, from his front
    const Vector3 place = places[0] + Quaternion::Euler(0, aside, 0) * Vector3(0.1f, 1.42f, -5.4f);
    Transform& sideView = PutView("SideView", place, {3, aside, 0});
    for (const char* name : {"Snail", "Moth"})
        if (const auto* skin = SkinsSelectionConfig::FindByName(SkinsSelectionConfig::SkinCategoryTypes::Skins, name))
            presentation._skinCameraViews.push_back({skin->skinId, sideView});
}

// --- The start window ---

GameObject* MakePublicMap() {
    GameObject& tile = GameObject::CreateTemplate("PublicMap");
    tile.AddComponent<CanvasRect>();
    auto& item = tile.AddComponent<MultiplayerLobbyPublicRoomItemView>();
    GivePlate(tile, Key, 16);
    item._mapImage = Picture(tile, "Picture", nullptr);
    item._mapImage->GetRect().Stretch(6, 30, 6, 6);
    item._roomNameLabel = Label(tile, "Name", "", 18);
    item._roomNameLabel->GetRect().SetAnchors({0, 0}, {1, 0});
    item._roomNameLabel->GetRect().SetPivot({0.5f, 0});
    item._roomNameLabel->GetRect().SetAnchoredPosition({0, 3});
    item._roomNameLabel->GetRect().SetSizeDelta({-12, 26});
    item._roomNameLabel->smallestSize = 10;
    Image& players = Panel(tile, "Players", PanelColor, 12);
    players.GetRect().Pin({1, 1}, {-8, -8}, {50, 24});
    Picture(players.gameObject, "Icon", Glyph("friends")).GetRect().Pin({0, 0.5f}, {5, 0}, {18, 18});
    item._playerCountLabel = Label(players.gameObject, "Number", "", 17);
    item._playerCountLabel->GetRect().Stretch(23, 0, 4, 0);
    item._playerCountLabel->smallestSize = 10;
    item._joinButton = tile.AddComponent<Button>();
    item._joinButton->pressedScale = 0.97f;
    AddDownloadState(tile);
    return &tile;
}

const ResourceMaker<GameObject> publicMap("Lobby/PublicMap", MakePublicMap);

GameObject& AddStartWindow(GameObject& canvas, MultiplayerLobbyManager& lobby, MultiplayerLobbySceneUi& ui) {
    GameObject& window = Place(canvas, "StartWindow").gameObject;
    window.GetComponent<CanvasRect>()->Stretch();
    Button& create = BigButton(window, "CreateLobbyButton", "New lobby", Glyph("plus"), Accent);
    RectOf(create).Pin({0, 0.5f}, {48, 70}, {336, 112});
    create.transform.Find("Label")->GetComponent<Text>()->SetFontSize(38);
    create.OnClick.Add(lobby, &MultiplayerLobbyManager::CreateRoom);
    Button& join = BigButton(window, "JoinLobbyButton", "I have a code", Glyph("friends"), *PaletteColor("teal"));
    RectOf(join).Pin({0, 0.5f}, {48, -50}, {336, 88});
    join.OnClick.Add(lobby, &MultiplayerLobbyManager::JoinRoom);

    Image& plate = Plate(window, "PublicMaps", Board, 28);
    plate.GetRect().Pin({1, 0.5f}, {-24, 0}, {460, 672});
    Title(plate.gameObject, "Title", "Play with anybody", 30).GetRect().Pin(Top, {0, -14}, {360, 44});
    CanvasRect& grid = Place(plate.gameObject, "Maps");
    grid.Stretch(20, 24, 20, 68);
    auto& layout = grid.gameObject.AddComponent<GridLayout>();
    layout.cellSize = {133, 106};
    layout.spacing = layout.rowSpacing = 10;
    layout.columns = 3;
    layout.alignment = {0.5f, 1};
    grid.gameObject.AddComponent<MultiplayerLobbyAdaptiveGridLayout>();
    Text& empty = Label(plate.gameObject, "Empty", "There is no map to play yet.", 26);
    empty.GetRect().Stretch(20, 24, 20, 68);
    ui._publicRoomsRoot = grid.transform;
    ui._publicRoomItemPrefab = Resources().Load<GameObject>("Lobby/PublicMap");
    ui._emptyPublicRoomsState = empty.gameObject;
    return window;
}

// --- The keypad ---

GameObject& AddKeypad(GameObject& canvas, MultiplayerLobbyManager& lobby) {
    GameObject& window = Place(canvas, "JoinWindow").gameObject;
    window.GetComponent<CanvasRect>()->Stretch();
    Image& plate = Plate(window, "Plate", Board, 28);
    plate.GetRect().Pin({1, 0.5f}, {-88, 0}, {440, 656});
    Title(plate.gameObject, "Title", "Your friend's code", 32).GetRect().Pin(Top, {0, -18}, {400, 44});
    Image& display = Panel(plate.gameObject, "Display", Color(0, 0, 0, 0.35f), 16);
    display.GetRect().Pin(Top, {0, -72}, {392, 96});
    Text& code = Title(display.gameObject, "Code", "*****", 76);
    code.GetRect().Stretch(0, -8, 0, 8);
    code.color = Accent;
    lobby._joinCodeText = code;
    const auto addKey = [&](int column, int row, Button& key) {
        RectOf(key).Pin(UpperLeft, {24 + float(column) * 134, -184 - float(row) * 92}, {124, 84});
    };
    const auto addDigit = [&](int digit, int column, int row) {
        Button& key = BigButton(plate.gameObject, "CodeDigit" + std::to_string(digit), std::to_string(digit));
        key.transform.Find("Label")->GetComponent<Text>()->SetFontSize(44);
        key.OnClick.Add(lobby, [&lobby, digit] { lobby.InputDigit(digit); });
        addKey(column, row, key);
    };
    for (int digit = 1; digit <= 9; ++digit) addDigit(digit, (digit - 1) % 3, (digit - 1) / 3);
    addDigit(0, 1, 3);
    Button& erase = IconButton(plate.gameObject, "CodeEraseButton", Glyph("back"));
    erase.OnClick.Add(lobby, &MultiplayerLobbyManager::DeleteLastJoinCodeDigit);
    addKey(2, 3, erase);
    Button& back = IconButton(plate.gameObject, "CodeCloseButton", Glyph("close"));
    back.OnClick.Add(lobby, &MultiplayerLobbyManager::Back);
    addKey(0, 3, back);
    Button& join = BigButton(plate.gameObject, "CodeJoinButton", "Join", nullptr, Accent);
    RectOf(join).Pin(Bottom, {0, 20}, {392, 84});
    join.transform.Find("Label")->GetComponent<Text>()->SetFontSize(38);
    join.OnClick.Add(lobby, &MultiplayerLobbyManager::ConnectToRoomByCode);
    return window;
}

// --- The room ---

GameObject* MakeMapItem() {
    GameObject& tile = GameObject::CreateTemplate("MapPreviewBorder");
    tile.AddComponent<CanvasRect>().SetSizeDelta({162, 126});
    auto& item = tile.AddComponent<MultiplayerLobbyMapSelectionItemView>();
    GivePlate(tile, *PaletteColor("cream"), 16);
    item._selectionBorderImage = Panel(tile, "Border", Color::Black, 12);
    item._selectionBorderImage->GetRect().Stretch(7, 35, 7, 7);
    item._selectionBorderImage->isTarget = false;
    item._previewImage = Picture(tile, "Picture", nullptr);
    item._previewImage->GetRect().Stretch(10, 38, 10, 10);
    Image& haze = Panel(tile, "Effect", Color(0.2f, 0.22f, 0.34f, 0.6f), 12);
    haze.GetRect().Stretch(7, 35, 7, 7);
    haze.isTarget = false;
    item._previewEffect = haze.gameObject;
    item._titleText = Label(tile, "Title", "", 18);
    item._titleText->GetRect().SetAnchors({0, 0}, {1, 0});
    item._titleText->GetRect().SetPivot(Bottom);
    item._titleText->GetRect().SetAnchoredPosition({0, 7});
    item._titleText->GetRect().SetSizeDelta({-12, 28});
    item._titleText->smallestSize = 11;
    item._borderImage = Picture(tile, "Chosen", FrameSprite());
    item._borderImage->type = Image::Type::Sliced;
    item._borderImage->preserveAspect = false;
    item._borderImage->color = Accent;
    item._borderImage->GetRect().Stretch(-4, -2, -4, -4);
    item._button = tile.AddComponent<Button>();
    item._button->disabledColor = Color::White;  // guests cannot choose, but see the maps in their usual colours
    AddDownloadState(tile);
    return &tile;
}

const ResourceMaker<GameObject> mapItem("Lobby/MapItem", MakeMapItem);

void AddMapRow(GameObject& window, MultiplayerLobbyManager& lobby) {
    CanvasRect& area = Place(window, "MapRow");
    area.SetAnchors({0, 0}, {1, 0});
    area.SetPivot({0, 0});
    area.SetAnchoredPosition({24, 20});
    area.SetSizeDelta({-344, 156});
    ScrollView& view = MakeScrollView(area.gameObject, "MapList");
    view.horizontal = true;
    view.vertical = false;
    RectOf(view).Pin({0, 0.5f}, {0, 0}, {900, 156});
    view.content->GetComponent<VerticalLayout>()->SetEnabled(false);
    CanvasRect& row = Place(view.gameObject, "Row");
    row.SetAnchors({0, 0}, {0, 1});
    row.SetPivot({0, 1});
    auto& layout = row.gameObject.AddComponent<HorizontalLayout>();
    layout.left = layout.right = layout.top = 10;
    layout.spacing = 14;
    row.gameObject.AddComponent<SizeFitter>([](SizeFitter& fitter) {
        fitter.fitsWidth = true;
        fitter.fitsHeight = false;
    });
    view.content = row;
    view.gameObject.AddComponent<MultiplayerLobbyMapSelectionViewportAutoSize>()._contentRoot = row;
    auto& selector = window.GetTransform().Root().gameObject.AddComponent<MultiplayerLobbyMapSelector>();
    selector._mapListRoot = area.gameObject;
    selector._contentRoot = row.transform;
    selector._scroll = view;
    selector._itemPrefab = Resources().Load<GameObject>("Lobby/MapItem");
    lobby._mapSelector = selector;
}

GameObject& AddRoomWindow(GameObject& canvas, MultiplayerLobbyManager& lobby, MultiplayerLobbySceneUi& ui) {
    GameObject& window = Place(canvas, "RoomWindow").gameObject;
    window.GetComponent<CanvasRect>()->Stretch();
    Image& plate = Plate(window, "CodePlate", Board, 28);
    plate.GetRect().Pin(Top, {0, -20}, {440, 134});
    Text& connecting = Title(plate.gameObject, "Connecting", "Connecting", 56);
    connecting.GetRect().Stretch();
    ui._connecting = connecting.gameObject;
    CanvasRect& invitation = Place(plate.gameObject, "Invitation");
    invitation.Stretch();
    ui._invitation = invitation.gameObject;
    Label(invitation.gameObject, "Title", "Friends join with this code", 22).GetRect().Pin(Top, {0, -8}, {400, 32});
    Text& code = Title(invitation.gameObject, "Code", "", 84);
    code.GetRect().Pin(Bottom, {0, 8}, {400, 92});
    code.color = Accent;
    lobby._inviteCodeText = code;
    Image& lock = Picture(invitation.gameObject, "Private", Glyph("lock"));
    lock.GetRect().Pin({1, 0}, {-20, 34}, {36, 36});
    ui._privateRoomIcon = lock.gameObject;
    Text& others = Title(window, "Others", "", 24);
    others.GetRect().Pin({1, 1}, {-20, -16}, {372, 170});
    others.SetAlignment({0, 1});
    others.smallestSize = 14;
    ui._othersText = others;

    Button& ready = BigButton(window, "ReadyButton", "Ready", nullptr, Accent);
    RectOf(ready).Pin({1, 0}, {-32, 34}, {264, 116});
    Text& label = *ready.transform.Find("Label")->GetComponent<Text>();
    label.SetFontSize(44);
    label.GetRect().Stretch(84, Lip, 12, 0);
    Image& box = Panel(ready.gameObject, "Box", Color(0, 0, 0, 0.2f), 14);
    box.GetRect().Pin({0, 0.5f}, {22, Lip / 2}, {60, 60});
    box.isTarget = false;
    Image& check = Picture(box.gameObject, "Check", Glyph("check"));
    check.GetRect().Stretch(4, 4, 4, 4);
    check.color = OnAccent;
    check.gameObject.SetActive(false);
    ui._readyButton = ready;
    ui._readyCheckIcon = check.gameObject;
    AddMapRow(window, lobby);
    return window;
}

// --- Popup and loading screen ---

void AddPopup(GameObject& canvas, MultiplayerLobbyManager& lobby, MultiplayerLobbyPresentation& presentation) {
    Image& plate = Window(canvas, "WrongCodePopup", "Oh no!", {640, 340});
    Text& text = Label(plate.gameObject, "Text", "", 30);
    text.GetRect().Pin(Middle, {0, 14}, {560, 110});
    text.smallestSize = 18;
    Button& close = BigButton(plate.gameObject, "WrongCodeCloseButton", "OK", nullptr, Accent);
    RectOf(close).Pin(Bottom, {0, 28}, {240, 80});
    close.OnClick.Add(lobby, &MultiplayerLobbyManager::CloseWrongCodePopup);
    presentation._wrongCodePopup = *plate.gameObject.Parent();
    presentation._wrongCodePopupMessageText = text;
    presentation._wrongCodePopupCloseButton = close;
    presentation._wrongCodePopup->SetActive(false);
}

GameObject* MakeLoadingScreen() {
    GameObject& screen = GameObject::CreateTemplate("LobbyLoadingScreen");
    screen.AddComponent<CanvasRect>();
    screen.AddComponent<Canvas>().sortingOrder = 90;
    GameObject& ground = Ground(screen);
    Title(ground, "Title", "Off we go!", 64).GetRect().Pin(Middle, {0, 90}, {900, 84});
    Spinner(ground, "Spinner", 120).Pin(Middle, {0, -50}, {120, 120});
    return &screen;
}

const ResourceMaker<GameObject> loadingScreen("Lobby/LoadingScreen", MakeLoadingScreen);

// --- The scene ---

void BuildLobby(Scene&) {
    BuildStage();
    GameObject& manager = GameObject::Create("MultiplayerLobbyManager");
    auto& presentation = manager.AddComponent<MultiplayerLobbyPresentation>();
    auto& lobby = manager.AddComponent<MultiplayerLobbyManager>();
    BuildCamera(presentation);
    Ref<Transform>* const points[] = {&lobby._playerSpawnPoints._host, &lobby._playerSpawnPoints._player02,
                                      &lobby._playerSpawnPoints._player03, &lobby._playerSpawnPoints._player04,
                                      &lobby._playerSpawnPoints._player05};
    for (size_t i = 0; i < std::size(places); ++i) *points[i] = PutView("Place", places[i], {});
    presentation._hostPreviewPrefab = Resources().Load<GameObject>("Lobby/PlayerPreview");
    presentation._loadingScreenPrefab = Resources().Load<GameObject>("Lobby/LoadingScreen");

    GameObject& canvas = CreateCanvas("Lobby", 10).gameObject;
    auto& ui = canvas.AddComponent<MultiplayerLobbySceneUi>();
    lobby._sceneUi = ui;
    lobby._lobbyStartWindow = AddStartWindow(canvas, lobby, ui);
    lobby._lobbyRoomWindow = AddRoomWindow(canvas, lobby, ui);
    lobby._inputPanel = AddKeypad(canvas, lobby);
    Button& back = IconButton(canvas, "LobbyBackButton", Glyph("back"));
    RectOf(back).Pin(UpperLeft, {32, -24}, {72, 72});
    back.OnClick.Add([self = Ref(lobby)] { AskBeforeLeaving([self] { self->Back(); }); });
    Text& title = Title(canvas, "Title", "With friends");
    title.SetAlignment({0, 0.5f});
    title.GetRect().Pin(UpperLeft, {128, -24}, {300, 72});
    AddPopup(canvas, lobby, presentation);
}

const SceneBuilder lobby("Lobby", 100, "Lobby", BuildLobby);
const SceneBuilder multiplayerLobby("MultiplayerLobby", 100, "Lobby", BuildLobby);

}  // namespace

}  // namespace game::TarnwickOnline
