#include <gtest/gtest.h>

#include <filesystem>

#include "core/CurrencyDataService.h"
#include "core/JSONDataService.h"
#include "core/PlayerPrefsSaves.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "support/TestWorld.h"

namespace game {
namespace {

struct Progress {
    std::string player;
    std::vector<int> rounds{1};

    RECORD_FIELDS(player, rounds)
};

TEST(JSONDataService, KeepsRecordsScrambledAndNeverLosesThem) {
    TestWorld world;
    JSONDataService service;
    bool newFile;
    EXPECT_EQ(service.LoadData<Progress>("/Progress.json", newFile).rounds, std::vector<int>{1});
    EXPECT_TRUE(newFile);

    const Progress stored{"Zoë 🐹 {}", {3, 5}};
    ASSERT_TRUE(service.SaveData("/Progress.json", stored));
    const auto path = Files::Root() / "Progress.json";
    const std::string bytes = *Files::Read(path);
    EXPECT_EQ(bytes.find("player"), std::string::npos);
    const Progress loaded = JSONDataService().LoadData<Progress>("/Progress.json", newFile);
    EXPECT_FALSE(newFile);
    EXPECT_EQ(loaded.player, stored.player);
    EXPECT_EQ(loaded.rounds, stored.rounds);

    // A damaged file gives defaults and one line in the log. Its content is kept beside it, also after the next save.
    for (const std::string& damaged : {bytes.substr(0, bytes.size() / 2), std::string("\xff\xfe not text")}) {
        Files::Write(path, damaged);
        EXPECT_EQ(service.LoadData<Progress>("/Progress.json", newFile).player, "");
        EXPECT_TRUE(newFile);
        EXPECT_TRUE(world.Logged(LogKind::Error, "Failed to load data due to: "));
        service.SaveData("/Progress.json", stored);
        bool kept = false;
        for (auto& file : std::filesystem::directory_iterator(Files::Root()))
            kept |= Files::Read(file.path()) == damaged;
        EXPECT_TRUE(kept);
    }
    service.DeleteSavedData("/Progress.json");
    EXPECT_FALSE(Files::Exists(path));
}

TEST(JSONDataService, RemembersFirstSpawns) {
    TestWorld world;
    EXPECT_FALSE(PlayerPrefsSaves::HasFirstSpawn("Piano"));
    PlayerPrefsSaves::SaveFirstSpawn("Piano");
    EXPECT_TRUE(PlayerPrefsSaves::HasFirstSpawn("Piano"));
    EXPECT_EQ(Preferences().GetInt("HasFirstSpawn_Piano"), 1);
}

// Two games of one player share the coins: what each earns and spends adds up.
TEST(CurrencyDataService, TwoGamesHaveOnePurse) {
    using namespace Logic::Money;
    TestWorld world;
    const auto make = [] { return CurrencyDataService(std::make_unique<JSONDataService>()); };
    auto first = make(), second = make();
    first.AddCurrency(CurrencyType::Coins, 30);
    second.AddCurrency(CurrencyType::Coins, 20);
    first.ReduceCurrency(CurrencyType::Coins, 5);
    EXPECT_EQ(first.GetCurrency(CurrencyType::Coins), 45);
    EXPECT_EQ(make().GetCurrency(CurrencyType::Coins), 45);
}

TEST(CurrencyDataService, CountsAndKeepsCoins) {
    using namespace Logic::Money;
    TestWorld world;
    auto make = [] { return CurrencyDataService(std::make_unique<JSONDataService>()); };
    auto service = make();
    EXPECT_FALSE(Files::Exists(Files::Root() / "ConsumablesPersistentData.json"));
    service.AddCurrency(CurrencyType::Coins, 30);
    service.ReduceCurrency(CurrencyType::Coins, 50);
    EXPECT_EQ(service.GetCurrency(CurrencyType::Coins), 0);
    service.AddCurrency(CurrencyType::Coins, 2000000000);
    service.AddCurrency(CurrencyType::Coins, 2000000000);
    EXPECT_EQ(service.GetCurrency(CurrencyType::Coins), std::numeric_limits<int>::max());
    service.SaveCoinsSynced(120);
    EXPECT_EQ(make().GetCurrency(CurrencyType::Coins), 120);
    EXPECT_TRUE(make().IsCoinsSynced());
    service.DeleteSavedData();
    EXPECT_EQ(service.GetCurrency(CurrencyType::Coins), 120);
    EXPECT_EQ(make().GetCurrency(CurrencyType::Coins), 0);
}

}  // namespace
}  // namespace game
