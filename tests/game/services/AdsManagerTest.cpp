#include "services/AdsManager.h"

#include <gtest/gtest.h>

#include "engine/platform/Platform.h"
#include "support/TestWorld.h"

using namespace engine;
using namespace game;

TEST(AdsManager, RewardsOnlyTheAdThatWasWatched) {
    using End = Ads::Behaviour::End;
    TestWorld world;
    Ads& ads = Platform().ads;
    ads.Initialize();
    std::string heard;
    for (const auto& [name, end] : {std::pair("closed ", End::ClosedEarly),
                                    {"failed ", End::Failed},
                                    {"watched ", End::Rewarded},
                                    {"again ", End::Rewarded}}) {
        ads.behaviour.end = end;
        ads.Load(AdFormat::Rewarded, "Respawn.bazooka");
        ASSERT_TRUE(world.RunUntil([&] { return ads.IsReady("Respawn.bazooka"); }));
        AdsManager::ShowRewardedAd([&heard, name = name] { heard += name; }, [&heard] { heard += "no ad "; }, "Respawn",
                                   "bazooka", true);
        world.RunRealSeconds(2);
    }
    EXPECT_EQ(heard, "no ad watched again ");
}
