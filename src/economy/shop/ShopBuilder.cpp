// Builds the shop's window, for the menu and for maps.

#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "core/WindowOverGame.h"
#include "core/iOSManager.h"
#include "economy/CoinsCounter.h"
#include "economy/shop/CharactersCategoryOffersController.h"
#include "economy/shop/ItemPurchaseConfirmPopup.h"
#include "economy/shop/Shop.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/render/Palette.h"
#include "menu/MainPanelManager.h"
#include "menu/MenuKit.h"
#include "player/PanelOpenButton.h"

namespace game {

namespace {

using namespace Widgets;
using namespace MenuKit;

constexpr float column = 216;  // width of the column of buttons at the left

// Adds a hidden page to the right of the buttons; Shop::SwitchContent shows it later. The buttons
// start at 24 and are 216 wide, so they end at 240, and the left margin of 264 leaves a gap of 24.
GameObject& AddPage(GameObject& window, const char* name, float top) {
    CanvasRect& page = Place(window, name);
    page.Stretch(column + 48, 24, 24, top);
    page.gameObject.SetActive(false);
    return page.gameObject;
}

// Builds a row of tab buttons with a scrolling grid below it. The grid stays empty here: the
// controller fills it with cards from ShopItemsConfig.
GameObject& AddOffers(GameObject& window, float top) {
    GameObject& page = AddPage(window, "OffersPage", top);
    std::vector<Ref<Logic::UI::Shop::TabButton>> buttons;
    const std::pair<ShopItemType, const char*> titles[] = {{ShopItemType::Character, "Characters"},
                                                           {ShopItemType::GravyGun, "Gravity guns"},
                                                           {ShopItemType::Crowbar, "Crowbars"}};
    for (const auto& [type, title] : titles) {
        Button& button = BigButton(page, "Shop" + std::string(NameOf(type)) + "Tab", title);
        // The number of buttons made so far gives the place: the third one starts at 2 * 236 =
        // 472. A step is the width of 224 and a gap of 12.
        RectOf(button).Pin(UpperLeft, {float(buttons.size()) * 236, 0}, {224, 64});
        button.transform.Find("Label")->GetComponent<Text>()->SetFontSize(24);
        auto& tab = button.gameObject.AddComponent<Logic::UI::Shop::TabButton>();
        // The controller finds the button of a tab by this name, so it has to be the name of the
        // ShopItemType and not the title that the player reads.
        tab.Id = NameOf(type);
        tab._button = button;
        tab._image = button.GetComponent<Image>();
        tab._selectedColor = *PaletteColor("teal");
        tab._deselectedColor = Key;
        buttons.emplace_back(tab);
    }
    ScrollView& view = MakeScrollView(page, "ShopList");
    // Leaves room at the top for the tab buttons, 64 high, and a gap of 12.
    RectOf(view).Stretch(0, 0, 0, 76);
    view.content->GetComponent<VerticalLayout>()->controlsHeight = true;
    CanvasRect& grid = Place(view.content->gameObject, "Grid");
    auto& layout = grid.gameObject.AddComponent<GridLayout>();
    layout.cellSize = {180, 236};
    layout.spacing = layout.rowSpacing = 16;
    layout.fillsWidth = true;
    grid.gameObject.AddComponent<SizeFitter>();
    // Initialize reads both fields when the controller wakes, so they are set in this function and
    // not afterwards.
    page.AddComponent<CharactersCategoryOffersController>([&](CharactersCategoryOffersController& offers) {
        offers._content = grid.transform;
        offers._tabButtons = buttons;
    });
    return page;
}

// Builds the page with the single offer of free coins. The amount in its title is plain text and
// has to agree with what Shop::AddCoinsForDailyReward gives.
GameObject& AddCoinsPage(GameObject& window, Shop& shop, float top) {
    GameObject& page = AddPage(window, "CoinsPage", top);
    Image& plate = Plate(page, "FreeCoins", Key, 28);
    plate.GetRect().SetSizeDelta({440, 340});
    Image& coin = Picture(plate.gameObject, "Coin", DiscSprite());
    coin.GetRect().Pin(Top, {0, -32}, {112, 112});
    coin.color = Accent;
    Image& sign = Picture(coin.gameObject, "Sign", Glyph("star"));
    // A margin of 16 on each side leaves the star 80 of the 112 units of the disc.
    sign.GetRect().Stretch(16, 16, 16, 16);
    sign.color = OnAccent;
    Title(plate.gameObject, "Amount", "+25 coins", 40).GetRect().Pin(Top, {0, -156}, {400, 52});
    Button& watch = BigButton(plate.gameObject, "FreeCoinsButton", "Watch an ad", Glyph("play"), Accent);
    RectOf(watch).Pin(Bottom, {0, 32}, {320, 84});
    watch.OnClick.Add(shop, &Shop::ClaimDailyReward);
    return page;
}

// Adds a button to the left column and ties it to a page. The order of the calls sets the order of
// the buttons: each is placed by the number of tabs before it, in steps of 92, so with a `top` of
// 120 the third one is at -304.
void AddTab(GameObject& window, Shop& shop, Shop::ShopTabs type, GameObject& content, const char* icon, float top) {
    const std::string name(NameOf(type));
    Button& button = BigButton(window, "Shop" + name + "Button", name, Glyph(icon));
    RectOf(button).Pin(UpperLeft, {24, -top - float(shop.tabs.size()) * 92}, {column, 80});
    // The name serves both as the label and as the key that SwitchContent compares with the tab's
    // type, so a translated label would need a separate key.
    button.OnClick.Add(shop, [&shop, name] { shop.SwitchContent(name); });
    shop.tabs.push_back({type, content, button.GetComponent<Image>()});
}

}  // namespace

Shop& Shop::Build(GameObject& window, float top) {
    auto& shop = window.AddComponent<Shop>();
    shop.defaultButtonColor = Key;
    shop.selectedButtonColor = *PaletteColor("teal");
    GameObject& offers = AddOffers(window, top);
    AddTab(window, shop, ShopTabs::Offers, offers, "basket", top);
    // Skins opens the same page as Offers, only with another tab selected. On iOS it is left out,
    // and Coins moves up to the second place.
    if (!iOSManager::IsIOS()) AddTab(window, shop, ShopTabs::Skins, offers, "brush", top);
    AddTab(window, shop, ShopTabs::Coins, AddCoinsPage(window, shop, top), "star", top);
    return shop;
}

namespace {

// `place` is the offset from the upper right corner, with negative values pointing into the
// window.
void AddBalance(GameObject& window, Vector2 place) {
    CoinsCounter& coins = CoinsCounter::Build(window);
    RectOf(coins).Pin(UpperRight, place, {232, 64});
    coins.transform.Find("AddCoinsButton")->gameObject.name = "MoreCoinsButton";
}

const SceneBuilder inMenu("MainMenu", 116, "Shop", [](Scene& scene) {
    auto* panels = FindComponent<MainPanelManager>(scene);
    // A menu without a panel manager gets no shop, as there would be nothing to hold its panel.
    if (!panels) return;
    GameObject& panel = MenuPanel(*panels, "Shop", "Shop");
    GameObject& back = panel.GetTransform().Find("BackButton")->gameObject;
    // Leads back to the panel that opened the shop, such as the thing that the player couldn't pay.
    Destroy(back.GetComponent<PanelOpenButton>());
    back.GetComponent<Button>()->OnClick.Add(*panels, &MainPanelManager::LeavePanel);
    // The shop's `window` stays empty here, which makes Shop::Show open the panel through the
    // manager.
    Shop::Build(panel, 120);
    AddBalance(panel, {-32, -28});
    // The cards depend on this popup: without an instance, ShowPopup does nothing.
    ItemPurchaseConfirmPopup::Build();
});

const PlayLayer overGame(305, "Shop", [](Scene&) {
    GameObject& canvas = CreateCanvas("Shop", 28).gameObject;
    Image& plate = Window(canvas, "ShopWindow", "Shop", {1180, 660});
    GameObject& window = *plate.gameObject.Parent();
    window.SetActive(false);
    window.AddComponent<WindowOverGame>();
    Shop& shop = Shop::Build(plate.gameObject, 96);
    // The close button reaches 48 units into the window, so an offset of 96 keeps the counter
    // clear of it.
    AddBalance(plate.gameObject, {-96, -20});
    Button& close = IconButton(plate.gameObject, "ShopCloseButton", Glyph("close"));
    RectOf(close).Pin(UpperRight, {20, 20}, {68, 68});
    close.OnClick.Add(window.GetTransform(), [&window] { window.SetActive(false); });
    // Makes Shop::Show open this window instead of looking for the menu's panel.
    shop.window = window;
    ItemPurchaseConfirmPopup::Build();
});

}  // namespace

}  // namespace game
