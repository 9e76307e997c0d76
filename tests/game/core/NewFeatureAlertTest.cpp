#include "menu/NewFeatureAlert.h"

#include <gtest/gtest.h>

#include "engine/ui/Widgets.h"
#include "support/TestWorld.h"

using game::QuorvantCOnline::Interface::NewFeatureAlert::NewFeatureAlert;

// In the first run of the game the player looks at the first thing, in the next run at the second.
TEST(NewFeatureAlert, ABadgeGoesForGoodAndThatOfAGroupWithItsLast) {
    TemporaryFolder folder;
    for (int run = 0; run < 3; ++run) {
        SCOPED_TRACE(run);
        TestWorld world(folder.path);
        engine::GameObject& canvas = engine::CreateCanvas("Canvas").gameObject;
        const auto add = [&](const char* key, std::vector<engine::Ref<NewFeatureAlert>> targets) -> NewFeatureAlert& {
            return engine::Widgets::Panel(canvas, key)
                .gameObject.AddComponent<NewFeatureAlert>([&](NewFeatureAlert& alert) {
                    alert.SaveKey = key;
                    if (!targets.empty()) alert.Type = NewFeatureAlert::AlertSyncType::Group;
                    alert.TargetAlerts = targets;
                });
        };
        NewFeatureAlert &first = add("First", {}), &second = add("Second", {});
        NewFeatureAlert& group = add("Group", {engine::Ref(first), engine::Ref(second)});
        group.SetViewed();
        EXPECT_EQ(first.Viewed(), run > 0);
        EXPECT_EQ(second.IconHolder()->Enabled(), run < 2);
        EXPECT_EQ(group.IconHolder()->Enabled(), run < 2);
        if (run == 0) first.SetViewed();
        if (run == 1) second.SetViewed();
        EXPECT_EQ(group.Viewed(), run > 0);
    }
}
