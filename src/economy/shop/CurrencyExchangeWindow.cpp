/*
 * Draws the packs of money that are offered for coins, with both amounts taken from one table. The
 * window collects its packs when it is first drawn and then asks them to redraw themselves.
 */
#include "economy/shop/CurrencyExchangeWindow.h"

#include <map>

namespace game {

void CurrencyExchangeWindow::Show() {
    RedrawPacks();
    gameObject.SetActive(true);
}

void CurrencyExchangeWindow::RedrawPacks() {
    // The search runs only while the list is empty, so a pack added after the first successful
    // search isn't drawn by the window.
    if (_packs.empty())
        for (CurrencyExchangePack* pack : GetComponentsInChildren<CurrencyExchangePack>(true))
            _packs.emplace_back(pack);
    for (const auto& pack : _packs)
        if (pack) pack->Redraw();
}

// Returns the price in coins and the money for it, or two zeros for an unknown type. Pack2000
// gives 30000 for 2000, which is 15 for a coin, while Pack100 gives 10.
static std::pair<int, int> PriceAndMoney(CurrencyExchangePack::PackType pack) {
    using Type = CurrencyExchangePack::PackType;
    static const std::map<Type, std::pair<int, int>> table{{Type::Pack100, {100, 1000}},
                                                           {Type::Pack400, {400, 5000}},
                                                           {Type::Pack2000, {2000, 30000}},
                                                           {Type::Pack6000, {6000, 100000}}};
    const auto found = table.find(pack);
    return found == table.end() ? std::pair(0, 0) : found->second;
}

int CurrencyExchangePack::GetPackPrice(PackType pack) { return PriceAndMoney(pack).first; }

int CurrencyExchangePack::GetPackRecieveCoins(PackType pack) { return PriceAndMoney(pack).second; }

void CurrencyExchangePack::SetNewPackType(PackType pack) {
    _pack = pack;
    Redraw();
}

void CurrencyExchangePack::Redraw() {
    // Keeps the two buttons opposite: the state of the buy button decides, and the shop button
    // follows it.
    _shopButton->gameObject.SetActive(!_buyButton->gameObject.ActiveSelf());
    priceValueText->SetText(std::to_string(GetPackPrice(_pack)));
    recieveValueText->SetText(std::to_string(GetPackRecieveCoins(_pack)));
}

void CurrencyExchangePack::ClickBuy() {
    auto* window = GetComponentInParent<CurrencyExchangeWindow>(true);
    if (!window) return;
    window->RedrawPacks();
    window->Hide();
}

}  // namespace game
