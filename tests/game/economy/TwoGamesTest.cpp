#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <random>

#include "boot/ScenesBundlesPersistentDataService.h"
#include "boot/Timer.h"
#include "catalogue/ChooseButton.h"
#include "content/DlcManager.h"
#include "content/SaveManager.h"
#include "core/RecordFile.h"
#include "economy/CoinsManager.h"
#include "economy/Consumable.h"
#include "economy/daily/DailyRewardsManager.h"
#include "economy/events/NYEventHandler2026.h"
#include "economy/events/blackfriday/BlackFridayEventHandler.h"
#include "economy/events/blackfriday/BlackFriday_PlaytimeCounter.h"
#include "economy/events/newyear/NYEventHandler.h"
#include "economy/events/spots/TimeEvent_Spot.h"
#include "economy/shop/CharactersCategoryOffersController.h"
#include "economy/shop/ItemPurchaseConfirmPopup.h"
#include "economy/shop/ShopHandler.h"
#include "economy/shop/ShopPersistentDataService.h"
#include "engine/base/Log.h"
#include "engine/base/RandomSource.h"
#include "engine/data/Packs.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/platform/Platform.h"
#include "game/economy/OtherGame.h"
#include "game/weapons/PlayerScene.h"
#include "menu/HamsterEventManager.h"
#include "menu/RedeemCode.h"
#include "modes/arena/pvp/PvpArenaDataHandler.h"
#include "modes/party/MergeMachineDataHandler.h"
#include "modes/party/StatueMobEvent_ShatteringModel.h"
#include "modes/roleplay/RPStartWindow.h"
#include "online/session/store/ZarvekCoin.h"
#include "player/RolesConfig.h"
#include "services/GameMapEventsSender.h"
#include "support/Archive.h"
#include "support/FreshProcess.h"
#include "support/TestWorld.h"

namespace game {
namespace {

using namespace Logic::BlackFridayEvent;
using NYEvent2025::NYPersistentDataService;

// Something that a player changes in two games at once. Each game reads it before the other one changes it.
struct SharedRecord {
    const char* name;
    std::function<std::function<void()>(int game)> open;  // returns the function that changes it
    std::function<int()> count;                           // the result in a later game
    int both;
};

template <class Service> auto Stored() { return std::make_shared<Service>(std::make_unique<JSONDataService>()); }

// A statue of ten stones, of which one falls every minute.
StatueMobEvent_ShatteringModel& BuildStatue() {
    GameObject& stones = GameObject::Create("Stones");
    for (int i = 0; i < 10; ++i)
        GameObject::Create("Stone", &stones.GetTransform()).GetTransform().SetPosition({0, float(i), 0});
    auto& statue = GameObject::Create("Statue").AddComponent<StatueMobEvent_ShatteringModel>();
    statue._targetObject = stones.GetTransform();
    statue._center = stones.GetTransform();
    return statue;
}

std::vector<int> FallenStones() {
    bool isNew;
    return JSONDataService()
        .LoadData<StatueMobData>(StatueMobEvent_ShatteringModel::DataPath, isNew)
        .FallenPieceIndexes;
}

int CountCoins() {
    GameObject::Create("Coins").AddComponent<CoinsManager>();
    return *CoinsManager::coins;
}

TEST(TwoGames, KeepWhatEitherOfThemHasChanged) {
    std::vector<int> fallen;
    const SharedRecord records[] = {
        {"coins",
         [](int game) {
             GameObject::Create("Coins").AddComponent<CoinsManager>();
             return [=] { CoinsManager::ChangeCoins(game ? 30 : 20); };
         },
         CountCoins, 50},
        {"purchases",
         [](int game) {
             EXPECT_FALSE(ShopHandler::IsPurchased("A"));
             return [=] { ShopHandler::SavePurchased(game ? "A" : "B"); };
         },
         [] { return int(ShopHandler::IsPurchased("A")) + int(ShopHandler::IsPurchased("B")); }, 2},
        {"ads for snowball rewards",
         [](int) { return [data = Stored<NYPersistentDataService>()] { data->AddWatchedRV(); }; },
         [] { return Stored<NYPersistentDataService>()->Data().CurrentRVWatched; }, 2},
        {"a snowball reward, which only one can claim",
         [](int) { return [data = Stored<NYPersistentDataService>()] { data->ConfirmReward(0); }; },
         [] { return Stored<NYPersistentDataService>()->Data().ConfirmedRewards; }, 1},
        {"rewards of Black Friday",
         [](int game) {
             return
                 [=, data = Stored<BlackFridayPersistentDataService>()] { data->AddClaimedReward(game ? "A" : "B"); };
         },
         [] {
             const auto data = Stored<BlackFridayPersistentDataService>();
             return int(data->IsRewardClaimed("A")) + int(data->IsRewardClaimed("B"));
         },
         2},
        {"the arena",
         [](int game) {
             return [=, data = std::make_shared<PvpArenaDataHandler>(0)] {
                 data->AddWins(2);
                 data->UnlockCharacter(game ? "A" : "B");
             };
         },
         [] {
             const PvpArenaDataHandler data(0);
             return data.GetWins() + int(data.IsUnlocked("A", 9)) + int(data.IsUnlocked("B", 9));
         },
         6},
        {"the merge machine",
         [](int game) {
             return [=, data = std::make_shared<MergeMachineDataHandler>()] {
                 data->AddObject("Recipe", game ? "A" : "B");
             };
         },
         [] { return MergeMachineDataHandler().GetRecipeProgress("Recipe"); }, 2},
        {"the statue",
         [&](int game) {
             Random().SetSeed(uint64_t(2 + game));  // makes other stones fall in each game
             auto& statue = BuildStatue();
             statue.Initialize(10, 600);
             return [&] {
                 static_cast<TestWorld&>(World::Current()).RunRealSeconds(61);
                 for (const int stone : FallenStones()) fallen.push_back(stone);
             };
         },
         [&] {
             const std::vector<int> now = FallenStones();
             EXPECT_EQ(now.size(), 2u);
             return int(std::ranges::count_if(fallen, [&](int stone) { return std::ranges::count(now, stone) == 0; }));
         },
         0},
        {"professions",
         [](int game) {
             EXPECT_FALSE(RolesConfig::IsUnlocked(RolesConfig::Medic));
             return [=] {
                 RolesConfig::UnlockRole(game ? RolesConfig::Medic : RolesConfig::Courier);
                 RolesConfig::UpdateRoleProogression(RolesConfig::Medic, 1);
             };
         },
         [] {
             return int(RolesConfig::IsUnlocked(RolesConfig::Medic)) +
                    int(RolesConfig::IsUnlocked(RolesConfig::Courier)) +
                    RolesConfig::GetOrCreateRolePlayerData(RolesConfig::Medic).questsCompliedTotal;
         },
         4},
        {"places of maps",
         [](int game) {
             return [=, data = Stored<ScenesBundlesPersistentDataService>()] {
                 data->AddScenePath(game ? "A" : "B", "path");
             };
         },
         [] {
             const auto data = Stored<ScenesBundlesPersistentDataService>();
             return int(data->HasScenePath("A")) + int(data->HasScenePath("B"));
         },
         2},
        {"what was downloaded",
         [](int game) {
             const std::string name = game ? "Siren" : "Boat";
             const Files::Path path = Files::Root() / (name + ".pack");
             const std::string model = R"({"kind":"object","row":{"archetype":"humanoid","head":"head-siren"}})";
             Files::Write(path, MakeArchive({{name + ".template", model}}));
             auto& shop = GameObject::Create("Shop").AddComponent<DlcManager>();
             return [&, pack = Packs().Open(path)] { EXPECT_EQ(shop.AddLoadedObjectToJson(pack), ""); };
         },
         [] { return int(DlcManager::ReadJson().value_or(LoadedShopObjects()).loadedObjects.size()); }, 2},
        {"a gift code, which counts once",
         [](int) {
             Platform().remoteSettings.values["REDEEM_CODES"] = R"({"HELLO":"250"})";
             Platform().remoteSettings.Request();
             RedeemCode::Show();
             static_cast<TestWorld&>(World::Current()).RunRealSeconds(1);
             return [] {
                 auto& window = *FindComponent<RedeemCode>();
                 window._codeInputField->SetText("hello");
                 window.ClickGetReward();
             };
         },
         CountCoins, 250},
        {"the start money of the city, which he gets once", [](int) { return [] { RPStartWindow::GiveStartMoney(); }; },
         CountCoins, 10},
        {"coins of the matches in rooms",
         [](int game) {
             const auto& silver = TarnwickOnline::ZarvekCoin::All().front();
             EXPECT_EQ(silver.GetCoins("Ann"), 0);
             return [&, game] { game ? silver.Add(30, "Ann") : silver.Add(20, "Ann"); };
         },
         [] { return TarnwickOnline::ZarvekCoin::All().front().GetCoins("Ann"); }, 50},
        {"the time played on Black Friday",
         [](int game) {
             Time().SetDate(DateTime::FromParts(2025, 11, 30));
             GameObject::Create("Event").AddComponent<BlackFridayEventHandler>();
             GameObject& map = GameObject::Create("Map");
             map.AddComponent<GameMapEventsSender>().IsMapLoaded = true;
             map.AddComponent<BlackFriday_PlaytimeCounter>();
             return [&map, game] {
                 static_cast<TestWorld&>(World::Current()).RunRealSeconds(game ? 20 : 10);
                 map.SetActive(false);
             };
         },
         [] { return Preferences().GetInt(BlackFridayEventHandler::PlaytimeKey); }, 30},
        {"unlocked items", [](int game) { return [=] { SaveManager::AddRewardToJson(game ? "A" : "B"); }; },
         [] { return int(RecordFile::Load<SaveManager::UnlockedRewards>(Files::Root() / "Rewards")->names.size()); },
         2},
        {"the daily reward, which only one can claim",
         [](int game) {
             GameObject::Create("Timer").AddComponent<Timer>();
             EXPECT_EQ(DailyRewardsManager::ClaimedCount(), 0);
             return [=] {
                 static_cast<TestWorld&>(World::Current()).RunUntil([] { return *Timer::initialized; });
                 DailyRewardsManager::Claim(game ? "A" : "B", false);
                 EXPECT_FALSE(DailyRewardsManager::dailyRewardIsAble()) << "he sees it";
             };
         },
         [] { return DailyRewardsManager::ClaimedCount(); }, 1},
        {"snowballs",
         [](int) { return [snowballs = std::make_shared<Consumable>("Snowball")] { snowballs->Add(10); }; },
         [] { return int(Consumable("Snowball").Count); }, 20},
        {"the hamster's figures",
         [](int) {
             auto& event = GameObject::Create("Event").AddComponent<HamsterEventManager>();
             return [&] {
                 event.AddSpawnedCount("A");
                 event.AddSpawnedCount("B");
                 Preferences().Save();
             };
         },
         [] { return HamsterEventManager::Progress(); }, 4},
    };
    for (const SharedRecord& record : records) {
        const TemporaryFolder folder;
        {
            TestWorld first(folder.path);
            const auto changeFirst = record.open(0);
            TestWorld second(folder.path);
            const auto changeSecond = record.open(1);
            changeSecond();
            World::Scope back(first);
            changeFirst();
        }
        TestWorld third(folder.path);
        EXPECT_EQ(record.count(), record.both) << record.name;
    }
}

// --- One purse ---

struct Sale {
    const char* name;
    int price;
    std::function<void()> buy;
    std::function<bool()> isHis;
};

// The other game has spent the coins that this one still shows. Sales of the role-play city are tested with the city.
TEST(TwoGames, DontSpendTheSameCoins) {
    PlayerScene scene;
    Time().SetDate(DateTime::FromParts(2026, 1, 2));
    GameObject::Create("Event").AddComponent<NYEventHandler2026>();
    auto& item = GameObject::Create("Item").AddComponent<ChooseButton>();
    item.price = 30;
    const auto& shop = ShopItemsConfig::Instance().ShopItemsData.front();
    const ShopItemData& thing = *std::ranges::find(shop.ShopItemsData, false, &ShopItemData::IsInap);
    auto& offers = *FindComponent<CharactersCategoryOffersController>(true);
    GameObject& spots = Instantiate(*Resources().Load<GameObject>("Prefabs/Events/NewYearSpots"));
    scene.RunFrames(2);
    TimeEvent_Spot& spot = *spots.GetComponentInChildren<TimeEvent_Spot>();
    const int half = ShopItemsConfig::Instance().GetShopItemData(spot.ShopItemType, spot.Id)->PriceCoins / 2;
    const auto buyAtStand = [&] {
        spot.Interact();
        TimeEvent_SpotButton::Instance()->button->_button->OnClick();
        const ItemPurchaseConfirmPopup& question = *ItemPurchaseConfirmPopup::Instance();
        if (question._popup->ActiveSelf()) question._buyButton->OnClick();
        spot.FinishInteraction();
    };
    const Sale sales[] = {
        {"the catalogue", item.price, [&] { item.Buy(); },
         [&] { return Preferences().GetInt(item.GetNameToSave() + "Bought") == 1; }},
        {"the shop", thing.PriceCoins, [&] { offers.PurchaseItem(shop.Type, thing); },
         [&] { return ShopHandler::IsPurchased(thing.Id); }},
        {"a stand on a map", half, buyAtStand, [&] { return ShopHandler::IsPurchased(spot.Id); }},
    };
    for (const Sale& sale : sales) {
        SCOPED_TRACE(sale.name);
        CoinsManager::ChangeCoins(sale.price - *CoinsManager::coins);
        SpendCoinsElsewhere();
        sale.buy();
        EXPECT_FALSE(sale.isHis());
        EXPECT_EQ(*CoinsManager::coins, 0);
        CoinsManager::ChangeCoins(sale.price + 5);
        sale.buy();
        sale.buy();
        EXPECT_TRUE(sale.isHis());
        EXPECT_EQ(*CoinsManager::coins, 5);
    }
}

// --- Hard ends ---

constexpr int price = 7, reward = 3, rich = 1000000;

int Bought() {
    bool isNew;
    return int(JSONDataService()
                   .LoadData<ShopPersistentData>(ShopPersistentDataService::DataPath, isNew)
                   .PurchasedItems.size());
}

// Plays a game that buys things and claims rewards until the process is killed.
[[noreturn]] void Spend(const Files::Path& folder, std::atomic<int>& rounds) {
    Log::PrintFrom(LogKind(100));
    TestWorld game(folder);
    Consumable snowballs("Snowball");
    NYPersistentDataService claimed(std::make_unique<JSONDataService>());
    for (int thing = Bought();; ++thing, ++rounds) {
        CoinsManager::DecreaseCoins(price, [&] { return ShopHandler::SavePurchased(std::to_string(thing)); });
        snowballs.Pay(reward, [&] { return claimed.ConfirmReward(claimed.Data().ConfirmedRewards); });
    }
}

TEST(HardEnds, NeverCostWhatWasNotGiven) {
    if (!IsFreshProcess()) return;
    const TemporaryFolder folder;
    int before = 0;
    {
        TestWorld world(folder.path);
        ShopHandler::IsPurchased("");  // gives the player what everybody has
        before = Bought();
        CoinsManager::ChangeCoins(rich);
        Consumable("Snowball").Add(rich);
    }
    auto* rounds =
        static_cast<std::atomic<int>*>(mmap(nullptr, 4096, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    ASSERT_NE(rounds, MAP_FAILED);
    std::minstd_rand random(7);
    int last = 0;
    for (int kill = 1; kill <= 200; ++kill) {
        *rounds = 0;
        const pid_t game = fork();
        ASSERT_GE(game, 0);
        if (game == 0) Spend(folder.path, *rounds);
        for (int wait = 0; wait < 50000 && *rounds == 0; ++wait) usleep(100);
        usleep(useconds_t(random() % 5000));
        ::kill(game, SIGKILL);
        waitpid(game, nullptr, 0);

        TestWorld world(folder.path);
        GameObject::Create("Coins").AddComponent<CoinsManager>();
        const int spent = rich - *CoinsManager::coins, bought = Bought() - before;
        const int paid = rich - int(Consumable("Snowball").Count);
        const int claimed = Stored<NYPersistentDataService>()->Data().ConfirmedRewards;
        ASSERT_LE(spent, price * bought) << "after " << kill;
        ASSERT_LE(paid, reward * claimed) << "after " << kill;
        ASSERT_GE(spent, price * (bought - kill)) << "each end gives away one thing at most";
        last = bought;
    }
    EXPECT_GE(last, 200);
}

}  // namespace
}  // namespace game
