#pragma once

// No scene of the game has any of these components.

#include <vector>

#include "core/Singleton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace game {

class CurrencyExchangePack;

// Offers packs of a mode's money for coins. The purchase isn't implemented: a click only closes the window.
class CurrencyExchangeWindow : public Singleton<CurrencyExchangeWindow> {
public:
    void Show();
    void Hide() { gameObject.SetActive(false); }
    void RedrawPacks();

private:
    std::vector<Ref<CurrencyExchangePack>> _packs;
};

class CurrencyExchangePack : public Component {
public:
    enum class PackType { Pack100, Pack400, Pack2000, Pack6000 };

    PackType _pack = PackType::Pack100;
    Ref<Button> _buyButton, _shopButton;  // only one of the two is shown
    Ref<Text> priceValueText, recieveValueText;

    static int GetPackPrice(PackType pack);
    static int GetPackRecieveCoins(PackType pack);
    void SetNewPackType(PackType pack);
    void Redraw();
    void ClickBuy();
};

}  // namespace game
