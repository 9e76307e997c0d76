#include <gtest/gtest.h>

#include "boot/Services.h"
#include "core/JSONDataService.h"
#include "economy/events/blackfriday/BlackFridayPersistentDataService.h"
#include "engine/data/Files.h"
#include "engine/net/Web.h"
#include "engine/platform/Platform.h"
#include "services/AdsManager.h"
#include "support/TestWorld.h"

using namespace engine;
using namespace game;

// Starts the game without network, ads, the maker's settings and permissions, and with damaged files.
TEST(Services, TheGameGoesOnWhateverIsMissing) {
    TestWorld world;
    Web().SetReachable(false);
    auto& platform = Platform();
    platform.ads.behaviour.available = false;
    platform.remoteSettings.seconds = 1e9f;
    platform.push.status = "Missing";
    platform.social.initError = "none";
    platform.device.permissions["notifications"] = platform.device.permissionAnswers["notifications"] =
        Permission::Denied;
    const std::string damaged = "{\"ConfirmedRewards\": 3, \"Cur";
    const std::string_view files[] = {PersistentDataPath::NYEventDataPath,
                                      Logic::BlackFridayEvent::BlackFridayPersistentDataService::DataPath,
                                      "/ConsumablesPersistentData.json", "/ShopPersistentData.json"};
    for (const auto file : files) Files::Write(Files::Root().string() + std::string(file), damaged);
    StartServices();
    world.RunRealSeconds(20);
    std::string heard;
    AdsManager::ShowRewardedAd([&] { heard = "reward"; }, [&] { heard = "error"; }, "Test", "ad", true);
    EXPECT_EQ(heard, "error");

    using namespace Logic::BlackFridayEvent;
    BlackFridayPersistentDataService(std::make_unique<JSONDataService>()).AddClaimedReward("BlackFriday_P90");
    int kept = 0;
    for (const auto& entry : std::filesystem::directory_iterator(Files::Root()))
        kept += entry.is_regular_file() && Files::Read(entry.path()) == damaged;
    EXPECT_EQ(kept, int(std::size(files))) << "what a new file replaces is set aside";
}
