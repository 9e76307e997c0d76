/*
 * Checks that a Consumable keeps its count between objects of the same name, tells about real
 * changes only, and never falls below zero.
 */
#include "economy/Consumable.h"

#include <gtest/gtest.h>

#include "engine/data/Preferences.h"
#include "support/TestWorld.h"

namespace game {
namespace {

TEST(Consumable, CountsAndIsKept) {
    TestWorld world;
    Consumable money("Money");
    EXPECT_FALSE(money.HasSavedValue());
    int changes = 0;
    money.Changed.Add([&] { ++changes; });
    // Zero and negative amounts are ignored by all three calls, so Set(0) does not even store a
    // value.
    for (const float nothing : {0.0f, -3.0f}) {
        money.Add(nothing);
        money.Set(nothing);
        money.Spend(nothing);
    }
    EXPECT_EQ(changes, 0);
    EXPECT_FALSE(money.HasSavedValue());

    money.Add(5);
    money.Spend(2);
    EXPECT_EQ(Consumable("Money").Count, 3) << "the next run finds it";
    // Spending 5 of 3 empties the count and still raises Changed, the third time after Add and the
    // first Spend.
    money.Spend(5);
    EXPECT_EQ(Consumable("Money").Count, 0);
    EXPECT_TRUE(world.Logged(engine::LogKind::Warning, "Not enough currency. Current count: -2"));
    EXPECT_EQ(changes, 3);

    Consumable loose("Loose", false);
    loose.Set(7);
    EXPECT_FALSE(loose.HasSavedValue());
    EXPECT_FALSE(Preferences().Has("Consumable_Loose"));
}

}  // namespace
}  // namespace game
