// The window in which a player of the role-play city chooses a house, and the button that opens it while he is in a
// house of his own.
#include "core/FixedViews.h"
#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "core/WindowOverGame.h"
#include "engine/net/NetworkView.h"
#include "menu/MenuKit.h"
#include "modes/RoomModeRules.h"
#include "modes/roleplay/houses/PropertyButton.h"
#include "modes/roleplay/houses/PropertyManager.h"
#include "player/HudBuilder.h"

namespace game {

namespace {

using namespace Widgets;
using namespace MenuKit;

constexpr Vector2 pictureSize{184, 150}, entrySize{208, 210};

// Adds a window that slides in. Its shade is taller than the screen, so that it covers everything while it moves.
PositionSwitcher& AddSlidingWindow(GameObject& canvas, const char* name) {
    CanvasRect& rect = Place(canvas, name);
    rect.Stretch();
    Image& shade = Panel(rect.gameObject, "Shade", Shade, 0);
    shade.GetRect().Stretch(0, -1000, 0, -1000);
    rect.gameObject.AddComponent<WindowOverGame>();
    auto& switcher = rect.gameObject.AddComponent<PositionSwitcher>();
    switcher.closedPos = {0, -760};
    rect.gameObject.SetActive(false);
    return switcher;
}

GameObject& AddPlate(PositionSwitcher& window, const char* title, Vector2 size) {
    Image& plate = Plate(window.gameObject, "Plate");
    plate.GetRect().Pin(Middle, {}, size);
    Title(plate.gameObject, "Title", title, 38).GetRect().Pin(Top, {0, -16}, {size.x - 160, 52});
    return plate.gameObject;
}

Text& AddPrice(GameObject& parent, float size) {
    CanvasRect& row = Place(parent, "Price");
    auto& layout = row.gameObject.AddComponent<HorizontalLayout>();
    layout.controlsWidth = layout.controlsHeight = true;
    layout.alignment = Middle;
    layout.spacing = 6;
    Image& coin = Picture(row.gameObject, "Coin", Glyph("star"));
    coin.color = Accent;
    coin.gameObject.AddComponent<LayoutElement>().preferredSize = {size, size};
    Text& text = Label(row.gameObject, "Text", "", size);
    text.color = Accent;
    return text;
}

GameObject& MakeEntry(GameObject& window) {
    Button& button = MakeButton(window, "House", "", Key);
    button.pressedScale = 0.97f;
    Image& picture = Picture(button.gameObject, "Picture", nullptr);
    picture.preserveAspect = true;
    picture.isTarget = false;
    picture.GetRect().Pin(Top, {0, -8}, pictureSize);
    Text& price = AddPrice(button.gameObject, 28);
    RectOf(*price.transform.Parent()->gameObject.GetComponent<HorizontalLayout>()).Pin(Bottom, {0, 10}, {180, 36});
    auto& entry = button.gameObject.AddComponent<PropertyButton>();
    entry.button = button;
    entry.image = picture;
    entry.priceTxt = price;
    button.gameObject.SetActive(false);
    return button.gameObject;
}

// Adds a frame with a title for the houses of one size.
PropertySelectScreen::ContentGroup AddGroup(GameObject& list, PropertyConfig::PropertySize size, const char* name) {
    Image& border = Panel(list, name, Shade, 16);
    auto& column = border.gameObject.AddComponent<VerticalLayout>();
    column.controlsWidth = column.controlsHeight = true;
    column.left = column.right = column.top = column.bottom = 12;
    column.spacing = 8;
    Label(border.gameObject, "Name", name, 24, {0, 0.5f});
    CanvasRect& row = Place(border.gameObject, "Houses");
    auto& houses = row.gameObject.AddComponent<GridLayout>();
    houses.cellSize = entrySize;
    houses.columns = 3;
    houses.spacing = houses.rowSpacing = 12;
    return {size, row.transform, border.gameObject};
}

void BuildChoice(GameObject& canvas, PropertyManager& manager) {
    using enum PropertyConfig::PropertySize;
    PropertySelectScreen& screen = manager.propertyScreen;
    screen.positionSwitcher = AddSlidingWindow(canvas, "HousesWindow");
    GameObject& plate = AddPlate(*screen.positionSwitcher, "A house for this plot", {760, 640});
    ScrollView& list = MakeScrollView(plate, "Houses");
    RectOf(list).Stretch(24, 24, 24, 84);
    list.content->GetComponent<VerticalLayout>()->controlsHeight = true;
    screen.generalContent = list.content;
    screen.contentGroups = {AddGroup(list.content->gameObject, Small, "Small"),
                            AddGroup(list.content->gameObject, Medium, "Medium"),
                            AddGroup(list.content->gameObject, Large, "Large")};
    manager.propertyButtonPrefab = MakeEntry(plate);
    Button& close = IconButton(plate, "HousesCloseButton", Glyph("close"));
    RectOf(close).Pin(UpperRight, {20, 20}, {68, 68});
    close.OnClick.Add(manager, &PropertyManager::ClosePropertySelectScreen);
}

void BuildQuestion(GameObject& canvas, PropertyManager& manager) {
    auto& popUp = manager.propertyScreen.buyPopUp;
    popUp.positionSwitcher = AddSlidingWindow(canvas, "HouseQuestion");
    GameObject& plate = AddPlate(*popUp.positionSwitcher, "Buy this house?", {520, 500});
    popUp.image = Picture(plate, "Picture", nullptr);
    popUp.image->preserveAspect = true;
    popUp.image->GetRect().Pin(Top, {0, -76}, {300, 260});
    popUp.priceTxt = AddPrice(plate, 38);
    RectOf(*popUp.priceTxt->transform.Parent()->gameObject.GetComponent<HorizontalLayout>())
        .Pin(Bottom, {0, 116}, {300, 46});
    Button& buy = BigButton(plate, "HouseBuyButton", "Buy", nullptr, Accent);
    RectOf(buy).Pin(Bottom, {116, 24}, {212, 76});
    buy.OnClick.Add(manager, &PropertyManager::ConfirmPurchase);
    Button& back = BigButton(plate, "HouseBackButton", "Not now");
    RectOf(back).Pin(Bottom, {-116, 24}, {212, 76});
    back.OnClick.Add(manager, &PropertyManager::CloseBuyPopUp);
}

void BuildHouses(Scene& scene) {
    if (!IsRoomOf(GameMode::RolePlay)) return;
    GameObject& object = GameObject::Create("Houses");
    auto& view = object.AddComponent<NetworkView>();
    view.SetId(FixedView::Houses);
    view.streaming = false;
    auto& manager = object.AddComponent<PropertyManager>();
    manager.propertyConfigs = PropertyConfig::All();
    Canvas& canvas = CreateCanvas("Houses", 22);
    BuildChoice(canvas.gameObject, manager);
    BuildQuestion(canvas.gameObject, manager);

    auto* hud = FindComponent<MainUIManager>(scene);
    if (!hud || !hud->mainPlayScreen) return;
    Button& change = HudBuilder::AddCorner(*hud->mainPlayScreen, "ChangeHouseButton", "house", "L",
                                           HudBuilder::upperRight, {-248, -20}, Accent);
    change.gameObject.SetActive(false);
    hud->changeHouseButton = change;
}

const PlayLayer housesScreen(420, "Houses", BuildHouses);

}  // namespace

}  // namespace game
