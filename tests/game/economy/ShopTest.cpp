/*
 * Checks how coins are earned and spent, what the shop sells for them, and when the daily rewards
 * can be claimed. The coins are tested directly first, then through the shop's cards and its
 * confirm popup, where a purchase must change the balance, the list of owned items and the worn
 * skin together. The daily rewards run on a clock that the test sets itself, so days pass without
 * waiting. The exchange window is put together by hand from its parts.
 */
#include <gtest/gtest.h>

#include "boot/Timer.h"
#include "catalogue/MainKelvaryPanel.h"
#include "economy/CoinsManager.h"
#include "economy/daily/DailyRewardsManager.h"
#include "economy/daily/DailyRewardsWindow.h"
#include "economy/shop/CharactersCategoryOffersController.h"
#include "economy/shop/CurrencyExchangeWindow.h"
#include "economy/shop/ItemPurchaseConfirmPopup.h"
#include "economy/shop/Shop.h"
#include "economy/shop/ShopHandler.h"
#include "economy/shop/ShopPurchasableItem.h"
#include "engine/data/Preferences.h"
#include "engine/ui/Canvas.h"
#include "game/weapons/PlayerScene.h"
#include "services/AdsManager.h"
#include "support/TestWorld.h"

namespace game {
namespace {

TEST(Coins, AreCountedAndNeverLessThanNone) {
    TestWorld world;
    CoinsManager::ChangeCoins(200);
    int changes = 0;
    CoinsManager::OnCoinsChange->Add([&] { ++changes; });
    // Each row has a price, what storing the goods answers, the expected result and the coins
    // left, starting from 200. Coins are taken only if there are enough and the goods were stored:
    // 201 is refused, 150 leaves 50, and the two rows of 20 cost nothing.
    const struct {
        int price;
        Storing goods;
        Payment payment;
        int left;
    } purchases[] = {{201, Storing::Done, Payment::TooFewCoins, 200},
                     {150, Storing::Done, Payment::Done, 50},
                     {20, Storing::Unneeded, Payment::Done, 50},  // the player had it already
                     {20, Storing::Failed, Payment::Failed, 50}};
    for (const auto& [price, goods, payment, left] : purchases) {
        EXPECT_EQ(CoinsManager::DecreaseCoins(price, [result = goods] { return result; }), payment) << price;
        EXPECT_EQ(*CoinsManager::coins, left) << price;
    }
    // A text that isn't a number is ignored. A number is added to the balance and doesn't replace
    // it: 50 and 25 make 75.
    CoinsManager::OnCoinsSynced("much");
    EXPECT_EQ(*CoinsManager::coins, 50);
    CoinsManager::OnCoinsSynced("25");
    EXPECT_EQ(*CoinsManager::coins, 75);
    CoinsManager::ChangeCoins(-500);
    EXPECT_EQ(*CoinsManager::coins, 0);
    // The three are the purchase for 150, the 25 coins synced and the fall to 0. The first 200
    // came before the listener was added, and refused or free purchases don't report a change.
    EXPECT_EQ(changes, 3);
}

struct OpenShop : PlayerScene {
    OpenShop() {
        shop = Shop::Instance();
        shop->OpenCharactersTabShop();
        RunFrames(2);
    }
    // Hidden cards are searched too. An unknown id clicks nothing and gives no error, so a
    // misspelt one shows only in the checks that follow.
    void Tap(const std::string& id) {
        for (ShopPurchasableItem* card : FindComponents<ShopPurchasableItem>(true))
            if (card->Id == id) card->_button->OnClick();
    }
    static bool IsAsked() { return ItemPurchaseConfirmPopup::Instance()->_popup->ActiveSelf(); }
    Ref<Shop> shop;
};

TEST(Shop, SellsForCoins) {
    OpenShop open;
    const auto page = [&](const char* name) { return open.shop->transform.Find(name)->gameObject.ActiveSelf(); };
    int purchases = 0;
    CharactersCategoryOffersController::OnPurchasedItem->Add([&] { ++purchases; });
    open.Tap("Axeman");
    EXPECT_FALSE(OpenShop::IsAsked());
    EXPECT_TRUE(page("CoinsPage")) << "he has too few";
    // Just enough for both purchases: Axeman takes 75 and leaves 50, and the gun takes those.
    CoinsManager::ChangeCoins(125);
    open.shop->window->SetActive(false);
    auto* panel = FindComponent<MainKelvaryPanel>(true);
    panel->Show();
    // The coins page is still the one chosen by the refused tap above, so this click has to switch
    // away from it.
    panel->coinsPurchasableItems.front()->OnClick();
    EXPECT_FALSE(page("CoinsPage")) << "an item that is for sale leads to where it is sold";
    open.Tap("Axeman");
    ASSERT_TRUE(OpenShop::IsAsked());
    const auto& buy = ItemPurchaseConfirmPopup::Instance()->_buyButton->OnClick;
    buy();
    buy();  // a second tap in the same frame
    EXPECT_EQ(*CoinsManager::coins, 50);
    EXPECT_FALSE(OpenShop::IsAsked());
    EXPECT_TRUE(ShopHandler::IsPurchased("Axeman"));
    open.shop->window->SetActive(false);
    // The panel is shown again so that its items take in the purchase. Only Axeman may have lost
    // the mark of an item for coins.
    panel->Show();
    for (const auto& item : panel->coinsPurchasableItems)
        EXPECT_EQ(item->ShopCoinsItem, item->gameObjectType != GameObjectType::Axeman);

    open.shop->Show();
    open.shop->SwitchContent("Skins");
    open.Tap("GravyGun_Lemon");
    ItemPurchaseConfirmPopup::Instance()->_buyButton->OnClick();
    EXPECT_EQ(*CoinsManager::coins, 0);
    // One for Axeman and one for the gun, so the second tap on the buy button sold nothing.
    EXPECT_EQ(purchases, 2);
    EXPECT_EQ(SavedSkinsPreset::Find(*SavedSkinsPreset::LoadAll(), SkinsSelectionConfig::SkinCategoryTypes::Physgun), 1)
        << "he holds it at once";
}

struct DailyRewards : PlayerScene {
    DailyRewards() {
        GameObject::Create("Timer").AddComponent<Timer>();
        window = FindComponent<DailyRewardsWindow>(true);
        AdsManager::ShowRewardedAd({}, {}, "", "", true);  // no ad is loaded yet, so this one only starts the loading
        RunRealSeconds(15);
        RunFrames(2);
        window->Show();
    }
    // Gives the button's text, or nothing if it is hidden, then a space and how many rewards were
    // added. "claim 1" is a reward, " 0" is a hidden button that gave none even when clicked. It
    // is tapped twice, so a double tap that paid twice would give 2. The 15 seconds let an ad play
    // to its end.
    std::string Claim() {
        RunFrames(1);
        const std::string offer = window->claimButton->gameObject.ActiveSelf() ? window->claimTxt->GetText() : "";
        const int before = DailyRewardsManager::ClaimedCount();
        for (int taps = 0; taps < 2; ++taps) window->claimButton->OnClick();
        RunRealSeconds(15);
        return offer + " " + std::to_string(DailyRewardsManager::ClaimedCount() - before);
    }
    // Only moves the clock, by any number of hours, also back. No frame is run, so the window
    // notices at the next Claim.
    void Wait(double hours) {
        Timer::Instance()->SetTimeNowFromServer(int64_t(Timer::TimeNow->UnixSeconds() + hours * 3600));
    }
    Ref<DailyRewardsWindow> window;
};

TEST(DailyRewards, ComeOnceADayAndOnceForAnAd) {
    DailyRewards game;
    Timer::Instance()->SetTimeNowFromServer(3600);  // 1970, as on a machine that has lost its time
    Preferences().SetInt("DailyRewardsCount", -7);  // a damaged file
    EXPECT_EQ(game.Claim(), "claim 1");
    EXPECT_EQ(game.Claim(), "claim next 1");
    EXPECT_EQ(game.Claim(), " 0");
    EXPECT_TRUE(DailyRewardsManager::IsClaimed("SuperTitan"));
    EXPECT_TRUE(DailyRewardsManager::IsClaimed("Armstrong"));
    EXPECT_FALSE(DailyRewardsManager::IsClaimed("ZoochosisPenguin"));
    // 23 hours are too few, and the one added below makes the full day.
    game.Wait(23);
    EXPECT_EQ(game.Claim(), " 0");
    game.Wait(1);
    EXPECT_EQ(game.Claim(), "claim 1") << "the button has come back";
    EXPECT_EQ(game.Claim(), "claim next 1");
    // Four rewards are claimed by now, and two on each of these three days bring them to ten,
    // which is the whole list.
    for (int day = 0; day < 3; ++day) {
        game.Wait(24);
        game.Claim();
        game.Claim();
    }
    game.Wait(24);
    EXPECT_EQ(game.Claim(), " 0") << "he has them all";
    // The clock has gone five days on from 1970, so this takes it far below zero. The last claim
    // then lies in the future, and the player mustn't have to wait until that day comes again.
    game.Wait(-24 * 1500);
    EXPECT_TRUE(DailyRewardsManager::dailyRewardIsAble()) << "the clock had stood years ahead";
}

TEST(CurrencyExchange, ShowsWhatAPackCosts) {
    TestWorld world;
    GameObject& object = GameObject::Create("Exchange");
    auto& window = object.AddComponent<CurrencyExchangeWindow>();
    auto& pack = GameObject::Create("Pack", &object.GetTransform()).AddComponent<CurrencyExchangePack>();
    const auto add = [&](const char* name) -> GameObject& { return CreateCanvasObject(name, &pack.transform); };
    // The pack's parts are linked by hand, and before Show, which fills in the texts.
    pack._buyButton = add("Buy").AddComponent<Button>();
    pack._shopButton = add("Shop").AddComponent<Button>();
    pack.priceValueText = add("Price").AddComponent<Text>();
    pack.recieveValueText = add("Money").AddComponent<Text>();
    pack._pack = CurrencyExchangePack::PackType::Pack2000;
    window.Show();
    // The price comes first, then what the player gets for it.
    EXPECT_EQ(pack.priceValueText->GetText() + " " + pack.recieveValueText->GetText(), "2000 30000");
    EXPECT_FALSE(pack._shopButton->gameObject.ActiveSelf());
    pack.ClickBuy();
    EXPECT_FALSE(object.ActiveSelf());
}

}  // namespace
}  // namespace game
