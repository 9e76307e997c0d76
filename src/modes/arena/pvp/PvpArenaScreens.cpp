// Builds the arena's buttons and windows over the play screen.

#include "catalogue/ItemPicture.h"
#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "core/WindowOverGame.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/render/Palette.h"
#include "menu/CurrentGameData.h"
#include "menu/MenuButton.h"
#include "menu/MenuKit.h"
#include "menu/SettingsPanel.h"
#include "modes/arena/pvp/PvpArenaBoxPanel.h"
#include "modes/arena/pvp/PvpArenaGameUI.h"
#include "modes/arena/pvp/PvpArenaParts.h"
#include "player/KeyCap.h"
#include "player/MainUIManager.h"

namespace game {

namespace {

using namespace Widgets;
using namespace MenuKit;

constexpr Vector2 lowerLeft{0, 0}, lowerRight{1, 0};

// --- The row of buttons between battles ---

template <class T> T& AddRowButton(Button& button, float x, Vector2 size) {
    RectOf(button).Pin(Bottom, {x, 28}, size);
    auto& group = button.gameObject.AddComponent<CanvasGroup>();
    group.alpha = 0;
    T& made = button.gameObject.AddComponent<T>([&](T& each) {
        each._canvasGroup = group;
        each._button = button;
    });
    button.gameObject.SetActive(false);
    return made;
}

Text& AddHint(GameObject& parent, const char* text, float width) {
    Image& plate = Plate(parent, "Hint", Accent, 16);
    plate.isTarget = false;
    plate.GetRect().SetSizeDelta({width, 56});
    Text& label = Label(plate.gameObject, "Text", text, 24);
    label.GetRect().Stretch(12, 6, 12, 0);
    label.color = OnAccent;
    return label;
}

void AddDefaultButtons(GameObject& screen, PvpArenaGameUI& screens) {
    constexpr Vector2 small{80, 80}, large{300, 96};
    screens.PvpArenaSettingsButton =
        AddRowButton<PvpArenaButtonBase>(IconButton(screen, "ArenaSettingsButton", Glyph("settings")), -300, small);
    AddKey(screens.PvpArenaSettingsButton->gameObject, "Esc");
    screens.PvpArenaSettingsButton->_button->OnClick.Add([] {
        if (auto* settings = SettingsPanel::Instance()) settings->Show();
    });
    screens.PvpArenaEraseButton =
        AddRowButton<PvpArenaEraseButton>(IconButton(screen, "ArenaEraseButton", Glyph("erase")), -206, small);
    screens.LeaderboardButton =
        AddRowButton<PvpArenaButtonBase>(IconButton(screen, "ArenaLeaderboardButton", Glyph("cup")), 206, small);
    Button& open = BigButton(screen, "ArenaBoxButton", "Fighters", Glyph("friends"), Accent);
    AddKey(open.gameObject, "Q");
    auto& box = AddRowButton<PvpArenaBoxButton>(open, 0, large);
    screens.PvpArenaBoxButton = box;
    Text& hint = AddHint(open.gameObject, "Choose who fights for you", 360);
    RectOf(*hint.transform.Parent()).Pin({0.5f, 1}, {0, 76}, {360, 56});
    box._tutorialObjects = {Ref<GameObject>(hint.gameObject.Parent())};
}

// --- The box ---

constexpr Vector2 cardSize{156, 184};

GameObject* MakeCard() {
    GameObject& card = GameObject::CreateTemplate("ArenaItem");
    card.AddComponent<CanvasRect>().SetSizeDelta(cardSize);
    GivePlate(card);
    // The portrait takes the larger part of the card. Pressing it does the same as "Place".
    Image& preview = Panel(card, "Preview", Color::Clear);
    preview.GetRect().Stretch(6, 78, 6, 4);
    Image& icon = Picture(preview.gameObject, "Icon", nullptr);
    icon.GetRect().Stretch();
    icon.color = Color::Clear;
    icon.gameObject.AddComponent<ItemPicture>().image = icon;
    Image& star = Picture(preview.gameObject, "Star", Glyph("star"));
    star.GetRect().Pin(UpperRight, {0, 0}, {30, 30});
    star.color = Accent;
    const auto add = [&](const char* name, const char* text, Color color, Vector2 corner, float x, float width) {
        Button& button = MakeButton(card, name, text, color);
        RectOf(button).Pin(corner, {x, 10}, {width, 64});
        return Ref<Button>(button);
    };
    const auto label = [](const Ref<Button>& button) {
        auto* text = button->transform.Find("Label")->GetComponent<Text>();
        text->SetFontSize(22);
        return Ref<Text>(text);
    };
    card.AddComponent<PvpArenaItem>([&](PvpArenaItem& item) {
        item._greenButtonColor = *PaletteColor("green");
        item._greyButtonColor = *PaletteColor("grey-");
        item._previewButton = preview.gameObject.AddComponent<Button>();
        item._spawnButton = add("Place", "Place", item._greenButtonColor, Bottom, 0, cardSize.x - 12);
        item._buyButton = add("Buy", "", Accent, lowerLeft, 6, 76);
        item._adButton = add("Ad", "", *PaletteColor("purple"), lowerRight, -6, 64);
        item._icon = icon;
        item._star = star.gameObject;
        item._priceText = label(item._buyButton);
        item._priceText->color = OnAccent;
        item._priceText->GetRect().Stretch(4, 2, 4, 26);
        ArenaParts::AddCoin(item._buyButton->gameObject, 25, 26);
        RectOf(*item._buyButton->transform.Find("Coin")).SetAnchoredPosition({25, 13});
        item._adsCostText = label(item._adButton);
        item._adsCostText->GetRect().Stretch(4, 2, 4, 26);
        Picture(item._adButton->gameObject, "Icon", Glyph("play")).GetRect().Pin(Top, {0, -6}, {26, 26});
    });
    return &card;
}

const ResourceMaker<GameObject> card("Prefabs/Arena/Item", MakeCard);

void AddBox(GameObject& screen, PvpArenaGameUI& screens) {
    constexpr float height = cardSize.y + 20;
    CanvasRect& root = Place(screen, "ArenaBox");
    root.SetAnchors({0, 0}, {1, 0});
    root.SetPivot({0.5f, 0});
    root.SetSizeDelta({0, height});
    Image& ground = Panel(root.gameObject, "Ground", Board.WithAlpha(0.92f), 1);
    ground.GetRect().Stretch();

    Image& money = Plate(root.gameObject, "Money", Board);
    money.GetRect().Pin({0, 1}, {24, 76}, {210, 64});
    ArenaParts::AddCoin(money.gameObject, 16, 36);
    Text& amount = Label(money.gameObject, "Amount", "", 30, {0, 0.5f});
    amount.GetRect().Stretch(64, Lip, 12, 0);
    amount.color = Accent;
    Button& close = IconButton(root.gameObject, "ArenaBoxCloseButton", Glyph("close"));
    RectOf(close).Pin({1, 1}, {-24, 84}, {76, 76});

    ScrollView& list = MakeScrollView(root.gameObject, "Items");
    RectOf(list).Stretch(16, 8, 16, 8);
    list.horizontal = true;
    list.vertical = false;
    DestroyNow(*list.content->GetComponent<VerticalLayout>());
    list.content->SetAnchors({0, 1}, {0, 1});
    list.content->gameObject.AddComponent<HorizontalLayout>().spacing = 12;
    list.content->GetComponent<SizeFitter>()->fitsWidth = true;

    Text& hint = AddHint(root.gameObject, "Choose a fighter to place him", 400);
    RectOf(*hint.transform.Parent()).Pin({0.5f, 1}, {0, 52}, {400, 46});

    root.gameObject.AddComponent<PvpArenaBoxPanel>([&](PvpArenaBoxPanel& box) {
        box._positionSwitcher = root.gameObject.AddComponent<PositionSwitcher>([&](PositionSwitcher& mover) {
            mover.closedPos = {0, -height - 100};
            mover.openPos = {};
        });
        root.SetAnchoredPosition(box._positionSwitcher->closedPos);
        box._closeButton = close;
        box.PvpArenaBoxButton = Ref<PvpArenaBoxButton>(screens.PvpArenaBoxButton->GetComponent<PvpArenaBoxButton>());
        box.PvpArenaBoxButton->_pvpArenaBoxPanel = box;
        box._itemsContainer = list.content->transform;
        box._moneyText = amount;
        box._spawnTutorial = hint.gameObject.Parent();
        box.itemPrefab = Resources().Load<GameObject>("Prefabs/Arena/Item");
    });
}

// --- The battle ---

void AddStartButton(GameObject& screen, PvpArenaGameUI& screens) {
    CanvasRect& place = Place(screen, "ArenaStart");
    place.Pin(UpperRight, {-28, -24}, {280, 104});
    Button& start = BigButton(place.gameObject, "ArenaStartButton", "Fight!", Glyph("melee"), Color::White);
    RectOf(start).Stretch();
    AddKey(start.gameObject, "Enter");
    auto* label = start.transform.Find("Label")->GetComponent<Text>();
    label->SetFontSize(42);
    label->color = start.transform.Find("Icon")->GetComponent<Image>()->color = Color::White;
    auto& sound = place.gameObject.AddComponent<AudioSource>([](AudioSource& source) {
        source.clip = MakeSound("bell", 2);
        source.playOnWake = false;
    });
    screens.PvpArenaStartButton = place.gameObject.AddComponent<PvpArenaStartButton>([&](PvpArenaStartButton& made) {
        made._button = start;
        made._content = start.gameObject;
        made._greenButtonColor = *PaletteColor("green");
        made._greyButtonColor = *PaletteColor("grey-");
        made._buttonSound = sound;
        made._buttonImage = start.GetComponent<Image>();
    });
    start.gameObject.SetActive(false);
}

void AddPlayers(GameObject& screen, PvpArenaGameUI& screens) {
    CanvasRect& group = Place(screen, "Players");
    group.Stretch();
    screens._playersInfoCanvasGroup = group.gameObject.AddComponent<CanvasGroup>();
    screens._playersInfoCanvasGroup->blocksPointers = false;
    const auto add = [&](const char* name, const char* color, Vector2 corner, float x) {
        Image& card = Plate(group.gameObject, name, *PaletteColor(color));
        card.GetRect().Pin(corner, {x, -20}, {280, 84});
        return Ref<PvpArenaPlayerInfo>(ArenaParts::AddPlayerInfo(card.gameObject, 26, -4));
    };
    screens._playerInfo = add("Player", "blue-", UpperLeft, 108);
    screens._opponentInfo = add("Opponent", "red-", UpperRight, -24);
    group.gameObject.SetActive(false);
}

// --- The end of the battle ---

void AddReward(GameObject& parent, const char* name, const char* title, float x, Ref<Text>& amount, bool ofMoney) {
    Image& plate = Plate(parent, name, Board);
    plate.GetRect().Pin(UpperLeft, {x, -210}, {210, 96});
    Label(plate.gameObject, "Title", title, 20).GetRect().Pin(Top, {0, -6}, {190, 28});
    Text& text = Label(plate.gameObject, "Amount", "", 38);
    text.GetRect().Pin(Top, {ofMoney ? 18.0f : 0.0f, -34}, {150, 48});
    text.color = Accent;
    if (ofMoney) {
        ArenaParts::AddCoin(plate.gameObject, 40, 34);
        RectOf(*plate.transform.Find("Coin")).SetAnchoredPosition({40, -10});
    }
    amount = text;
}

PvpArenaFinishScreen& AddFinishScreen(GameObject& screen, bool won) {
    Image& shade =
        Cover(screen, won ? "WinScreen" : "LoseScreen", won ? Color(0.05f, 0.2f, 0.32f) : Color(0.25f, 0.06f, 0.09f));
    GameObject& root = shade.gameObject;
    root.AddComponent<WindowOverGame>();
    Text& title = Title(root, "Title", won ? "Victory!" : "Defeat", 84);
    title.GetRect().Pin(UpperLeft, {64, -72}, {480, 110});
    if (won) title.color = Accent;
    Image& board = Plate(root, "Board", Board, 28);
    board.GetRect().Pin({1, 0.5f}, {-56, 0}, {600, 600});
    Title(board.gameObject, "Title", "Leaderboard", 32).GetRect().Pin(Top, {0, -12}, {500, 44});
    CanvasRect& rivals = Place(board.gameObject, "Rows");
    rivals.Stretch(16, 24, 16, 62);
    auto& made = root.AddComponent<PvpArenaFinishScreen>([&](PvpArenaFinishScreen& finish) {
        finish._canvasGroup = root.AddComponent<CanvasGroup>();
        finish._winScreen = won;
        finish._leaderboard = ArenaParts::AddLeaderboard(rivals.gameObject);
        AddReward(root, "Money", "Money", 64, finish._coinsRewardText, true);
        AddReward(root, "Points", "Points", 290, finish._scorePointsRewardText, false);
        float y = -330;
        const auto add = [&](const char* name, const char* text, const char* icon, Color color) {
            Button& button = BigButton(root, std::string(won ? "Win" : "Lose") + name, text, Glyph(icon), color);
            RectOf(button).Pin(UpperLeft, {64, y}, {436, 88});
            y -= 104;
            return Ref<Button>(button);
        };
        finish._x2RewardButton = add("DoubleButton", "Twice the money", "play", *PaletteColor("purple"));
        finish._continueButton = add("ContinueButton", "Next battle", "melee", Accent);
        finish._menuButton = add("MenuButton", "Main menu", "menu", Key);
        for (const char* part : {"Title", "Money", "Points"})
            finish._animatedElements.emplace_back(root.GetTransform().Find(part));
        for (const auto& button : {finish._x2RewardButton, finish._continueButton, finish._menuButton})
            finish._animatedElements.emplace_back(button->transform);
        finish._animatedElements.emplace_back(board.transform);
    });
    root.SetActive(false);
    return made;
}

void AddLeaderboardWindow(GameObject& screen, PvpArenaGameUI& screens) {
    Image& plate = Window(screen, "ArenaLeaderboard", "Leaderboard", {680, 640});
    GameObject& content = *plate.gameObject.Parent();
    content.AddComponent<WindowOverGame>();
    Button& close = IconButton(plate.gameObject, "ArenaLeaderboardCloseButton", Glyph("close"));
    RectOf(close).Pin(UpperRight, {20, 20}, {76, 76});
    CanvasRect& rows = Place(plate.gameObject, "Rows");
    rows.Stretch(24, 28, 24, 88);
    // Creates the leaderboard before the window is hidden, as the button that opens it needs it.
    auto& board = ArenaParts::AddLeaderboard(rows.gameObject);
    board._content = content;
    board._canvasGroup = content.AddComponent<CanvasGroup>();
    board._closeButton = close;
    screens.LeaderboardButton->_button->OnClick.Add(board, &PvpArenaLeaderboard::Show);
    content.SetActive(false);
}

// --- Putting the screens together ---

// Deactivates the ordinary play screen's parts. Making them transparent wouldn't be enough: their buttons and keys
// would still work.
void DisableOrdinaryPlay(const Scene& layer, PvpArenaGameUI& screens) {
    const auto* hud = FindComponent<MainUIManager>(layer);
    if (!hud || !hud->mainPlayScreen) return;
    const auto add = [&](const Transform& parent, std::initializer_list<std::string_view> kept) {
        for (Transform* part : parent.Children())
            if (!std::ranges::count(kept, part->gameObject.name))
                screens._objectsToDisable.emplace_back(part->gameObject);
    };
    const Transform& play = hud->mainPlayScreen->GetTransform();
    screens.playScreen = hud->canvasGroup;
    add(play, {"TouchControls"});
    add(hud->transform, {"PlayScreen"});
    if (const Transform* controls = play.Find("TouchControls")) {
        add(*controls, {"MoveJoystick", "LookJoystick"});
        Transform& look = *controls->Find("LookJoystick");
        add(look, {});
        screens.lookArea = look.gameObject;
    }
    for (const Transform* root : layer.Roots()) {
        if (!root->GetComponent<Canvas>() || root == &hud->transform) continue;
        const bool settings = root->gameObject.name == "MapSettings";
        const Transform* part = settings ? root->FindChildByName("LayoutButton") : root;
        if (part) screens._objectsToDisable.emplace_back(part->gameObject);
    }
}

void BuildScreens(Scene& layer) {
    if (*CurrentGameData::SingleModType != SingleModType::PvpArena) return;
    auto& screens = GameObject::Create("PvpArenaScreens").AddComponent<PvpArenaGameUI>();
    DisableOrdinaryPlay(layer, screens);
    GameObject& screen = CreateCanvas("PvpArena", 20).gameObject;
    Button& menu = IconButton(screen, "ArenaMenuButton", Glyph("menu"));
    RectOf(menu).Pin(UpperLeft, {20, -20}, {72, 72});
    AddKey(menu.gameObject, "\u21E7Home");
    menu.gameObject.AddComponent<MenuButton>();
    screens.menuButton = menu.gameObject;
    AddPlayers(screen, screens);
    screens._pvpArenaAreaProgress = ArenaParts::AddAreaProgress(screen);
    RectOf(*screens._pvpArenaAreaProgress).Pin(Top, {0, -16}, {242, 84});
    screens._pvpArenaAreaProgress->gameObject.SetActive(false);
    AddDefaultButtons(screen, screens);
    AddStartButton(screen, screens);
    AddBox(screen, screens);
    AddLeaderboardWindow(screen, screens);
    screens._winScreen = AddFinishScreen(screen, true);
    screens._loseScreen = AddFinishScreen(screen, false);
}

const PlayLayer screens(900, "PvpArena", BuildScreens);

}  // namespace

}  // namespace game
