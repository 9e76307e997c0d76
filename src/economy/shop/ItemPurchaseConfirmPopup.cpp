/*
 * Builds the window that asks for consent to a purchase and fills it anew for each item. The
 * window knows nothing about payment: the caller of Show passes a function, which the buy button
 * runs. Cancel and close merely hide the window.
 */
#include "economy/shop/ItemPurchaseConfirmPopup.h"

#include "core/Glyphs.h"
#include "core/WindowOverGame.h"
#include "economy/shop/ShopPurchasableItem.h"
#include "menu/MenuKit.h"

namespace game {

using namespace Widgets;

void ItemPurchaseConfirmPopup::AwakeSingleton() {
    for (const Ref<Button>& way : {_cancelButton, _closeButton})
        way->OnClick.Add(*this, &ItemPurchaseConfirmPopup::Hide);
}

void ItemPurchaseConfirmPopup::Show(ShopItemType type, const ShopItemData& data, std::function<void()> onClick) {
    _nameDisplay->SetText(data.Name);
    _priceDisplay->SetText(std::to_string(data.PriceCoins));
    ShopPurchasableItem::ShowPicture(*_icon, type, data);
    // Without this the functions of items shown earlier would stay on the button, and one click
    // would try to buy those too.
    _buyButton->OnClick.Clear();
    _buyButton->OnClick.Add(*this, std::move(onClick));
    _popup->SetActive(true);
}

ItemPurchaseConfirmPopup& ItemPurchaseConfirmPopup::Build() {
    Canvas& canvas = CreateCanvas("PurchaseConfirm", 42);
    Image& plate = MenuKit::Window(canvas.gameObject, "Popup", "Buy it?", {480, 440});
    GameObject& window = plate.gameObject;
    // The outer object, parent of the plate, is the one that is shown and hidden. The component
    // sits on the canvas above it, which stays active.
    GameObject& popup = *window.Parent();
    popup.AddComponent<WindowOverGame>();
    popup.SetActive(false);
    Image& icon = Picture(window, "Picture", nullptr);
    icon.GetRect().Pin(MenuKit::Top, {0, -84}, {150, 150});
    Text& name = Label(window, "Name", "", 28);
    name.GetRect().Pin(MenuKit::Top, {0, -240}, {420, 36});
    Image& coin = Picture(window, "Coin", Glyph("star"));
    coin.GetRect().Pin(MenuKit::Top, {-46, -284}, {36, 36});
    coin.color = Accent;
    Text& price = Label(window, "Price", "", 34, {0, 0.5f});
    price.GetRect().Pin(MenuKit::Top, {40, -280}, {120, 44});
    price.color = Accent;
    Button& buy = MenuKit::BigButton(window, "BuyConfirmButton", "Buy", nullptr, Accent);
    MenuKit::RectOf(buy).Pin(MenuKit::Bottom, {108, 24}, {200, 76});
    Button& cancel = MenuKit::BigButton(window, "BuyCancelButton", "Not now");
    // The offsets of 108 to both sides put the buttons 216 apart; with a width of 200 that leaves
    // a gap of 16.
    MenuKit::RectOf(cancel).Pin(MenuKit::Bottom, {-108, 24}, {200, 76});
    Button& close = MenuKit::IconButton(window, "BuyCloseButton", Glyph("close"));
    MenuKit::RectOf(close).Pin(MenuKit::UpperRight, {20, 20}, {68, 68});
    // AwakeSingleton needs the cancel and close buttons, so the fields are set in this function
    // and not after AddComponent returns.
    return canvas.gameObject.AddComponent<ItemPurchaseConfirmPopup>([&](ItemPurchaseConfirmPopup& made) {
        made._popup = popup;
        made._buyButton = buy;
        made._cancelButton = cancel;
        made._closeButton = close;
        made._icon = icon;
        made._nameDisplay = name;
        made._priceDisplay = price;
    });
}

}  // namespace game
