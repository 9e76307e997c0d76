/*
 * Builds a plate with a coin, a number and a plus button, and keeps the number up to date. Build
 * lays everything out in code and hands the label to the CoinsCounter that it adds last. From then
 * on Update reads the shared values of CoinsManager, while the button has a component of its own
 * that opens the shop.
 */
#include "economy/CoinsCounter.h"

#include "core/Glyphs.h"
#include "economy/CoinsManager.h"
#include "economy/shop/Shop.h"
#include "menu/MenuKit.h"

namespace game {

using namespace Widgets;

void CoinsCounter::Update() {
    const std::string shown = *CoinsManager::pending ? "Pending..." : std::to_string(*CoinsManager::coins);
    // The text is set only if it differs from the one shown.
    if (coinsTxt->GetText() != shown) coinsTxt->SetText(shown);
}

CoinsCounter& CoinsCounter::Build(GameObject& parent) {
    Image& plate = Panel(parent, "Coins");
    Image& coin = Picture(plate.gameObject, "Coin", DiscSprite());
    coin.GetRect().Pin({0, 0.5f}, {12, 0}, {34, 34});
    coin.color = Accent;
    Image& rim = Picture(coin.gameObject, "Rim", Glyph("star"));
    rim.GetRect().Stretch(5, 5, 5, 5);
    rim.color = OnAccent;
    Text& count = Label(plate.gameObject, "Count", "0", 28, {0, 0.5f});
    // Leaves room for the coin, which ends at 12 + 34 = 46, and for the button, which is 64 wide.
    count.GetRect().Stretch(56, 0, 72, 0);
    count.smallestSize = 14;
    TextStyle style = count.Style();
    style.wraps = false;
    count.SetStyle(style);
    Button& more = MakeIconButton(plate.gameObject, "AddCoinsButton", Glyph("plus"), Accent);
    auto* rect = more.GetComponent<CanvasRect>();
    rect->SetAnchors({1, 0}, {1, 1});
    rect->SetPivot({1, 0.5f});
    rect->SetAnchoredPosition({0, 0});
    rect->SetSizeDelta({64, 0});
    more.transform.Find("Icon")->GetComponent<Image>()->color = OnAccent;
    more.gameObject.AddComponent<AddCoinsButton>();
    // Update uses `coinsTxt` without a check, so it has to be set here.
    return plate.gameObject.AddComponent<CoinsCounter>([&](CoinsCounter& made) { made.coinsTxt = count; });
}

void AddCoinsButton::Start() {
    if (auto* button = GetComponent<Button>()) button->OnClick.Add(*this, &AddCoinsButton::OnClick);
}

void AddCoinsButton::OnClick() {
    if (const auto shop = Shop::Instance()) shop->OpenShopCoins();
}

}  // namespace game
