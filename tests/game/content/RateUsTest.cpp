#include "content/RateUs.h"

#include <gtest/gtest.h>

#include "engine/base/World.h"
#include "engine/platform/Platform.h"
#include "support/TestWorld.h"

namespace game::Veltro::Services {
namespace {

TEST(RateUs, ABadRatingAsksOnceMoreAndEveryAnswerClosesTheWindow) {
    TestWorld world;
    Platform().settings["storeAddress"] = "https://store.example";
    for (const bool likes : {true, false}) {
        RateUs::Show();
        world.RunFrames(2);
        auto* window = FindComponent<RateUsWindow>(true);
        ASSERT_TRUE(window);
        EXPECT_FALSE(window->_feedbackPanel->ActiveSelf());
        (likes ? window->good : window->bad)->OnClick();
        if (!likes) {
            EXPECT_TRUE(window->_feedbackPanel->ActiveSelf());
            EXPECT_FALSE(window->_ratePanel->ActiveSelf());
            window->cancel->OnClick();
        }
        world.RunFrames(2);
        EXPECT_FALSE(FindComponent<RateUsWindow>(true)) << likes;
    }
    RateUs::Hide();  // does nothing, as no window is open
    EXPECT_EQ(Platform().OpenedLinks(),
              std::vector<std::string>{"https://store.example/store/apps/details?id=org.kelvary.game"});
}

}  // namespace
}  // namespace game::Veltro::Services
