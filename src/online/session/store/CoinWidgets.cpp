#include "online/session/store/CoinWidgets.h"

#include "engine/net/RealtimeClient.h"
#include "online/session/bl_EventHandler.h"

namespace game::TarnwickOnline {

void bl_ZarvekCoinUI::OnEnable() {
    bl_EventHandler::onCoinUpdate->Add(*this, &bl_ZarvekCoinUI::Show);
    Show();
}
void bl_ZarvekCoinUI::OnDisable() { bl_EventHandler::onCoinUpdate->Remove(*this, &bl_ZarvekCoinUI::Show); }

void bl_ZarvekCoinUI::Show() {
    const ZarvekCoin& shown = ZarvekCoin::All().at(coin);
    coinText->SetText(std::to_string(shown.GetCoins(Realtime().Me().Nickname())));
    if (coinIconImg) coinIconImg->sprite = shown.CoinIcon;
}

void bl_ZarvekCoinPriceUI::SetPrice(int realPrice) {
    for (const CoinUI& shown : coins) {
        const ZarvekCoin& coin = ZarvekCoin::All().at(shown.CoinID);
        shown.PriceText->SetText(std::to_string(coin.DoConversion(realPrice)));
        if (shown.CoinIcon) shown.CoinIcon->sprite = coin.CoinIcon;
    }
}

void bl_ZarvekCoinPriceUI::SetPrice(const ZarvekItemUnlockability& item) {
    SetPrice(item.Price);
    for (const CoinUI& shown : coins) {
        shown.PriceText->gameObject.SetActive(item.Takes(shown.CoinID));
        if (shown.CoinIcon) shown.CoinIcon->gameObject.SetActive(item.Takes(shown.CoinID));
    }
}

}  // namespace game::TarnwickOnline
