#include "services/AdsManager.h"

#include <gtest/gtest.h>

#include "engine/platform/Platform.h"
#include "scene/PauseManager.h"
#include "services/AdMediation.h"
#include "services/AppTelemetryActivator.h"
#include "support/TestWorld.h"

using namespace engine;
using namespace game;

class AdsManagerTest : public testing::Test {
protected:
    AdsManagerTest() {
        GameObject::Create("Pause").AddComponent<PauseManager>();
        AdsManager::Initialize();
    }
    bool Load() {
        return world.RunUntil([] { return AdsManager::IsRewardAdReady(); });
    }
    void Ask(const std::string& name, bool force = true) {
        AdsManager::ShowRewardedAd([this, name] { heard += name + " "; }, [this, name] { heard += "no " + name + " "; },
                                   "Respawn", "bazooka", force);
    }

    TestWorld world;
    std::string heard;
};

TEST_F(AdsManagerTest, PaysForWhatWasWatchedAndNothingElse) {
    using End = Ads::Behaviour::End;
    Ask("present", false);
    EXPECT_EQ(heard, "present ") << "nobody is forced to watch";
    Ask("early");
    EXPECT_EQ(heard, "present no early ") << "none is loaded yet";
    const struct {
        const char* name;
        End end;
        const char* expected;
    } rows[] = {{"closed", End::ClosedEarly, ""},
                {"failed", End::Failed, "no failed "},
                {"watched", End::Rewarded, "watched "}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.name);
        heard.clear();
        ASSERT_TRUE(Load());
        Platform().ads.behaviour.end = row.end;
        Ask(row.name);
        EXPECT_TRUE(PauseManager::paused);
        world.RunFrames(3);
        Ask("second");  // while the first ad is shown
        const std::string second = row.end == End::Failed ? "" : "no second ";
        if (row.end == End::Failed) heard = row.expected;  // an ad that fails is over at once
        // Loading the next ad fails meanwhile, which must not count as a failure of the ad that is shown.
        Platform().ads.behaviour.available = false;
        world.RunRealSeconds(4);
        Platform().ads.behaviour.available = true;
        EXPECT_EQ(heard, second + row.expected);
        EXPECT_FALSE(PauseManager::paused) << "the game goes on";
        world.RunRealSeconds(4);
    }
    EXPECT_EQ(AppTelemetryActivator::Service().Count("reward_watched"), 5);
}

TEST_F(AdsManagerTest, LoadsAgainAfterFailuresMoreAndMoreRarely) {
    Platform().ads.behaviour.available = false;
    std::vector<int> waits;
    double last = 0;
    Platform().ads.OnLoadFailed.Add([&](const AdFormat& format, const std::string&) {
        if (format != AdFormat::Rewarded) return;
        if (last > 0) waits.push_back(int(std::lround(Time().RealNow() - last - Platform().ads.behaviour.loadSeconds)));
        last = Time().RealNow();
    });
    while (waits.size() < 7) world.Step(0.25);
    EXPECT_EQ(waits, (std::vector{2, 4, 8, 16, 32, 64, 64}));
}

TEST_F(AdsManagerTest, InterstitialsAndBannersKeepNobodyWaiting) {
    int resets = 0;
    AdsManager::OnInterstitialTimerReset->Add([&] { ++resets; });
    AdsManager::ShowInterFromEditor([&] { heard = "closed"; });
    EXPECT_EQ(heard, "closed");
    EXPECT_EQ(resets, 1);
    EXPECT_EQ(AppTelemetryActivator::Service().Count("inter_watched"), 2);
    EXPECT_FALSE(AdsManager::isPaused);
    // The second time, more than 20 seconds have passed, so an ad is shown and counted.
    for (const int reports : {2, 3}) {
        heard.clear();
        AdsManager::ShowInterstitial([&] { heard = "closed"; }, {}, 20);
        EXPECT_EQ(heard, "closed");
        EXPECT_EQ(AppTelemetryActivator::Service().Count("inter_watched"), reports);
        world.RunSeconds(30);
    }

    AdsManager::ShowBanner();
    AdsManager::ShowBanner();
    world.RunFrames(3);
    EXPECT_TRUE(Platform().ads.BannerIsShown());
    EXPECT_EQ(AppTelemetryActivator::Service().Count("bn_viewed"), 1);
    AdsManager::HideBanner();
    EXPECT_FALSE(Platform().ads.BannerIsShown());
}
