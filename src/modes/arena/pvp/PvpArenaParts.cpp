/*
 * Builds pieces of the arena's interface in code and connects them to the components that fill
 * them later. Texts start empty, as the RedrawUI and Redraw methods of those components write
 * them. The leaderboard row is made as a template under a resource path, and both the list and the
 * player's own row are copies of it. Positions depend on each other through shared sizes such as
 * rowHeight, so a change to one column or margin often needs a matching change elsewhere.
 */
#include "modes/arena/pvp/PvpArenaParts.h"

#include "core/Glyphs.h"
#include "engine/data/Resources.h"
#include "engine/render/Palette.h"
#include "menu/MenuKit.h"
#include "modes/arena/pvp/PvpArenaAreaProgress.h"
#include "modes/arena/pvp/PvpArenaHandler.h"
#include "modes/arena/pvp/PvpArenaLeaderboard.h"
#include "modes/arena/pvp/PvpArenaPlayerInfo.h"

namespace game {

using namespace Widgets;
using namespace MenuKit;

PvpArenaPlayerInfo& ArenaParts::AddPlayerInfo(GameObject& card, float fontSize, float y) {
    // Reads the card's size, so the card must have been sized before this call. A card 340 wide
    // leaves 308 for the texts.
    const float width = RectOf(card.GetTransform()).SizeDelta().x - 32;
    Text& name = Title(card, "Name", "", fontSize);
    name.GetRect().Pin(Top, {0, y}, {width, fontSize * 1.4f});
    name.smallestSize = 12;
    Text& level = Label(card, "Level", "", fontSize * 0.8f);
    // With size 34 and y = -172, the level starts at about -218 and ends near -259, inside a card
    // 300 high.
    level.GetRect().Pin(Top, {0, y - fontSize * 1.35f}, {width, fontSize * 1.2f});
    level.color = Accent;
    return card.AddComponent<PvpArenaPlayerInfo>([&](PvpArenaPlayerInfo& info) {
        info._nameText = name;
        info._lvlText = level;
    });
}

PvpArenaAreaProgress& ArenaParts::AddAreaProgress(GameObject& parent) {
    // Five stages and four gaps take 5 * 40 + 4 * 6 = 224 of the panel's 242, which leaves 9 at
    // each side.
    constexpr float width = 40, gap = 6;
    CanvasRect& root = Place(parent, "AreaProgress");
    // The title (38) and the panel (40) share the height of 84, which leaves 6 between them.
    root.SetSizeDelta({242, 84});
    Text& title = Title(root.gameObject, "Area", "", 28);
    title.GetRect().Pin(Top, {0, 0}, {300, 38});
    Image& panel = Panel(root.gameObject, "Stages", PanelColor, 14);
    panel.GetRect().Pin(Bottom, {}, {242, 40});
    panel.isTarget = false;
    auto& row = panel.gameObject.AddComponent<HorizontalLayout>();
    row.spacing = gap;
    row.alignment = {0.5f, 0.5f};
    return root.gameObject.AddComponent<PvpArenaAreaProgress>([&](PvpArenaAreaProgress& progress) {
        progress._areaText = title;
        progress._panelRect = panel.GetRect();
        progress._canvasGroup = root.gameObject.AddComponent<CanvasGroup>();
        // The display is only for reading, so it lets clicks and touches through to what lies
        // below.
        progress._canvasGroup->blocksPointers = false;
        // Creates as many markers as a default area has stages. The first area takes fewer wins
        // and so does not need all of them.
        for (int i = 0; i < PvpArenaHandler::DefaultAreaStagesCount; ++i) {
            Image& stage = Panel(panel.gameObject, "Stage", Color::White, 10);
            stage.GetRect().SetSizeDelta({width, 22});
            progress._fillItems.emplace_back(
                stage.gameObject.AddComponent<PvpArenaAreaProgresFill>([&](PvpArenaAreaProgresFill& fill) {
                    fill._image = stage;
                    fill._finishedColor = *PaletteColor("green");
                    fill._currentColor = Accent;
                    fill._emptyColor = Color::White.WithAlpha(0.25f);
                }));
        }
    });
}

void ArenaParts::AddCoin(GameObject& parent, float x, float size) {
    Image& coin = Picture(parent, "Coin", DiscSprite());
    coin.GetRect().Pin({0, 0.5f}, {x, 0}, {size, size});
    coin.color = Accent;
    Image& rim = Picture(coin.gameObject, "Rim", Glyph("ring"));
    // The rim is inset by a tenth of the size: a coin of 40 gets a ring 32 across.
    rim.GetRect().Stretch(size / 10, size / 10, size / 10, size / 10);
    rim.color = OnAccent;
}

// --- The leaderboard ---

namespace {

constexpr float rowHeight = 44;

// Makes the template for one row, 560 wide. From the left come the rank (8 to 56), the crown (60
// to 92) and the nickname (100 to 330), then the level (360 to 430) and the score (448 to 548).
// Widening a column means moving its neighbours.
GameObject* MakeRow() {
    GameObject& row = GameObject::CreateTemplate("LeaderboardRow");
    row.AddComponent<CanvasRect>().SetSizeDelta({560, rowHeight});
    auto& ground = row.AddComponent<Image>();
    ground.sprite = RoundedSprite(10);
    ground.type = Image::Type::Sliced;
    ground.isTarget = false;
    // Positions count from the given corner, so columns on the right have negative x and keep
    // their distance from the right edge if the row is stretched.
    const auto add = [&](const char* name, Vector2 corner, float x, float width, Vector2 alignment) {
        Text& text = Label(row, name, "", 22, alignment);
        text.GetRect().Pin(corner, {x, 0}, {width, rowHeight});
        text.smallestSize = 12;
        return Ref<Text>(text);
    };
    constexpr Vector2 left{0, 0.5f}, right{1, 0.5f};
    row.AddComponent<PvpArenaLeaderboardItem>([&](PvpArenaLeaderboardItem& item) {
        item._rankText = add("Rank", left, 8, 48, Middle);
        item._nicknameText = add("Nickname", left, 100, 230, left);
        item._levelText = add("Level", right, -130, 70, Middle);
        item._scoreText = add("Score", right, -12, 100, right);
        item._scoreText->color = Accent;
        item._backgroundImages = {Ref<Image>(ground)};
        item._defaultPlayerColor = Key;
        item._currentPlayerColor = *PaletteColor("teal-");
        Image& crown = Picture(row, "Crown", Glyph("crown"));
        crown.GetRect().Pin(left, {60, 0}, {32, 32});
        item._crownImage = crown;
        // Redraw gives a crown to as many places as there are colours here, so another colour
        // would crown a fourth place.
        item._crowns = {Accent, {0.82f, 0.86f, 0.92f}, {0.86f, 0.56f, 0.3f}};  // gold, silver, bronze
    });
    return &row;
}

// Ties MakeRow to the path that AddLeaderboard loads, so the two strings must stay the same.
const ResourceMaker<GameObject> row("Prefabs/Arena/LeaderboardRow", MakeRow);

void AddHeadings(GameObject& parent) {
    const auto add = [&](const char* text, Vector2 corner, float x, float width) {
        Text& heading = Label(parent, text, text, 17);
        heading.GetRect().Pin(corner, {x, -4}, {width, 24});
        heading.color = Color::White.WithAlpha(0.7f);
    };
    add("Player", UpperLeft, 84, 100);
    // The right edges match the row's columns plus the list's margin of 4: -130 - 4 = -134 for the
    // level, and -12 - 4 = -16 for the score.
    add("Level", UpperRight, -134, 90);
    add("Score", UpperRight, -16, 100);
}

}  // namespace

// Fills the parent with headings, the list and the player's own row, and adds the board to it. It
// does not set _content, _canvasGroup and _closeButton, which Show uses, so the caller has to
// provide them before the board is opened.
PvpArenaLeaderboard& ArenaParts::AddLeaderboard(GameObject& parent) {
    constexpr float below = rowHeight + 30;  // room for the player's own row, with dots above it
    AddHeadings(parent);
    ScrollView& list = MakeScrollView(parent, "Rivals");
    CanvasRect& area = *list.GetComponent<CanvasRect>();
    // Leaves 32 at the top for the headings, which end 28 below the edge.
    area.Stretch(4, 0, 4, 32);
    list.content->GetComponent<VerticalLayout>()->spacing = 4;
    // Lets the last rival scroll above the player's own row.
    CanvasRect& space = Place(list.content->gameObject, "Space");
    space.SetSizeDelta({0, below});
    GameObject* original = Resources().Load<GameObject>("Prefabs/Arena/LeaderboardRow");
    CanvasRect& overlay = Place(parent, "Own");
    overlay.SetAnchors({0, 0}, {1, 0});
    overlay.SetPivot({0.5f, 0});
    overlay.SetAnchoredPosition({});
    // The anchors span the parent's width, so -8 means 4 less at each side, in line with the
    // margins of the list.
    overlay.SetSizeDelta({-8, below});
    Image& ground = Panel(overlay.gameObject, "Ground", Board, 10);
    ground.GetRect().Stretch();
    Text& dots = Label(overlay.gameObject, "Dots", "• • •", 18);
    dots.GetRect().Pin(Top, {0, -2}, {100, 24});
    GameObject& own = Instantiate(*original, &overlay.transform);
    // The overlay is 44 + 30 = 74 high. An inset of 30 at the top leaves exactly one row height at
    // the bottom, with the dots in the strip above.
    RectOf(own.GetTransform()).Stretch(0, 0, 0, below - rowHeight);
    return parent.AddComponent<PvpArenaLeaderboard>([&](PvpArenaLeaderboard& board) {
        board._emptyItemSpace = space.gameObject;
        board._playerOverlayItem = own.GetComponent<PvpArenaLeaderboardItem>();
        board._playerOverlayContainer = overlay.gameObject;
        // The rows are not created here; the board makes them from the template at its first
        // Redraw.
        board._itemsContainer = list.content->transform;
        board._list = list;
        board._leaderboardItemPrefab = original;
    });
}

}  // namespace game
