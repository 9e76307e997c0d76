/*
 * Checks small helpers group by group: number and mask functions, collider queries, containers,
 * amount and time texts, saved progress and play-time counters. Tests that need a scene or a clock
 * make a TestWorld first, while pure functions are called directly. The last two tests open
 * several worlds in turn on one temporary folder, so a later run reads what an earlier one stored.
 */
#include <gtest/gtest.h>

#include "core/Analytics.h"
#include "core/Collections.h"
#include "core/Extentions.h"
#include "core/Format.h"
#include "core/Saves.h"
#include "core/UITools.h"
#include "engine/data/Preferences.h"
#include "engine/physics/BoxCollider.h"
#include "online/session/bl_Extensions.h"
#include "support/TestWorld.h"

namespace game {
namespace {

TEST(MathExtentions, WrapClampAndRound) {
    using namespace MathExtentions;
    // Both ends belong to the range, so it holds five values: 5 wraps to 0, -1 to 4, and 12
    // becomes 12 - 2 * 5 = 2.
    EXPECT_EQ(Repeat(5, 0, 4), 0);
    EXPECT_EQ(Repeat(-1, 0, 4), 4);
    EXPECT_EQ(Repeat(12, 0, 4), 2);
    EXPECT_EQ(Clamp(0.5f, 1, 0), 1) << "below the minimum comes first";
    EXPECT_EQ(Clamp(2, 1, 0), 0);
    // Halves go to the even neighbour, so 2.5 goes down and 3.5 goes up.
    EXPECT_EQ(ToInt(2.5f), 2);
    EXPECT_EQ(ToInt(3.5f), 4);
    EXPECT_EQ(ToInt(-2.5f), -2);
    // The layer number counts modulo 32: 33 - 32 = 1, the bit that is set in the mask.
    EXPECT_TRUE(MaskExtentions::LayerInMask(1u << 1, 33));
}

TEST(FloatUtils, NeverPassesTheTarget) {
    TestWorld world;
    using Code::Logic::Helpers::FloatUtils;
    // With a step of 0.1 s, a speed of 5 moves the value by 0.5 at most. From 9.9 only 0.1 is
    // left, so the result must be exactly 10.
    world.Step(0.1);
    EXPECT_FLOAT_EQ(FloatUtils::SmoothChange(0, 10, 5), 0.5f);
    EXPECT_EQ(FloatUtils::SmoothChange(9.9f, 10, 5), 10);
    EXPECT_EQ(FloatUtils::SmoothChange(10.1f, 10, 5), 10);
    EXPECT_FLOAT_EQ(FloatUtils::SmoothChange(0, -10, 5), -0.5f);
}

TEST(TransfomUtils, FindSolidColliders) {
    TestWorld world;
    auto& root = GameObject::Create("root");
    auto& solid = GameObject::Create("solid", &root.GetTransform());
    solid.AddComponent<BoxCollider>();
    root.AddComponent<BoxCollider>().SetTrigger(true);
    solid.SetActive(false);
    // The inactive child still counts; the root's own collider is left out as a trigger.
    EXPECT_EQ(Logic::Helpers::TransfomUtils::GetNonTriggerColliders(root).size(), 1u);
}

TEST(AreaChecker, CountsOnlyWhatStandsInTheBox) {
    TestWorld world;
    const auto box = [](const char* name, Vector3 place, float size) -> GameObject& {
        auto& object = GameObject::Create(name);
        object.GetTransform().SetPosition(place);
        object.AddComponent<BoxCollider>().SetSize(Vector3::One * size);
        return object;
    };
    // Its collider spans x from 0.5 to 9.5 and so overlaps the box around the origin, yet it must
    // be left out.
    box("reaches in", {5, 0, 0}, 9);
    GameObject& inside = box("stands in", {1, 0, 0}, 0.5f);
    const auto found = AreaChecker::GetObjectsInsideBox({}, Vector3::One * 4, Quaternion::Euler({0, 45, 0}), ~0u);
    EXPECT_EQ(found, std::vector{&inside});
}

TEST(Collections, RenameShuffleAndLoop) {
    TestWorld world;
    using QuorvantCOnline::Tools::Arrays::ArrayTools;
    std::map<std::string, int> table{{"a", 1}, {"b", 2}};
    // Renaming onto a key in use replaces its value, and renaming a missing key changes nothing.
    ArrayTools::RenameKey(table, std::string("a"), std::string("b"));
    ArrayTools::RenameKey(table, std::string("x"), std::string("y"));
    EXPECT_EQ(table, (std::map<std::string, int>{{"b", 1}}));

    std::vector<int> numbers{1, 2, 3, 4};
    // The callback erases the very element it was given, which would break the iterators of a
    // plain range-for.
    Ombrevo::Kestrune::Loops::ForEach(numbers, [&](int number) {
        if (number == 2) numbers.erase(numbers.begin() + 1);
    });
    EXPECT_EQ(numbers, (std::vector{1, 3, 4}));
    int swapped = 0;
    for (int i = 0; i < 2000; ++i) {
        std::vector pair{1, 2};
        ArrayTools::Shuffle(pair);
        swapped += pair[0] == 2;
    }
    // The standard deviation is sqrt(2000 / 4), about 22, so a fair shuffle practically never
    // strays by 120.
    EXPECT_NEAR(swapped, 1000, 120);
    enum class Flags { None, A, B };
    using TarnwickOnline::bl_Extensions;
    // 3 holds the bits of A (1) and B (2). None has no bits, so it counts as present in any value.
    EXPECT_TRUE(bl_Extensions::IsEnumFlagPresent(Flags(3), Flags::A));
    EXPECT_FALSE(bl_Extensions::IsEnumFlagPresent(Flags::B, Flags::A));
    EXPECT_TRUE(bl_Extensions::IsEnumFlagPresent(Flags::B, Flags::None));
}

TEST(UITools, WritesAmountsAndTimes) {
    using PellionCOnline::UI::Tools::UITools;
    const std::pair<int64_t, const char*> amounts[] = {
        {999, "999"},       {1000, "1K"},      {1500, "1.5K"},           {99990, "99.99K"},
        {123456, "123.5K"}, {2500000, "2.5M"}, {150000000, "150M"},      {15000000000, "15B"},
        {-5000, "-5,000"},  {0, "0"},          {1230000000000, "1.23T"}, {INT64_MAX, "9.22Qi"}};
    for (auto& [amount, text] : amounts) EXPECT_EQ(UITools::ToMoneyFormat(amount), text);
    EXPECT_EQ(UITools::ToMoneyFormat(1499.5f), "1.5K");
    EXPECT_EQ(UITools::ToMoneyFormat(2.5f), "2");
    EXPECT_EQ(UITools::ToTimeFormat(3723), "01:02:03");
    EXPECT_EQ(UITools::ToTimeFormat(100 * 3600), "100:00:00");
    EXPECT_EQ(UITools::ToTimeFormat(3723, true), "02:03");
}

TEST(Saves, KeepTheNicknameOnceTheGameIsLeft) {
    TemporaryFolder stored;
    std::string name;
    {
        TestWorld world(stored.path);
        using PellionCOnline::Saves::Saves;
        name = Saves::Current().Nickname;
        EXPECT_TRUE(name.starts_with("Player_"));
        Saves::Current().Level = 3;
        world.SetPaused(true);
        EXPECT_EQ(Preferences().GetInt("Level"), 3);
        // Changed after the pause has stored 3, so the second world can read 4 only if quitting
        // stores again.
        Saves::Current().Level = 4;
        world.Quit();
    }
    TestWorld world(stored.path);
    EXPECT_EQ(PellionCOnline::Saves::Saves::Current().Nickname, name);
    EXPECT_EQ(PellionCOnline::Saves::Saves::Current().Level, 4);
}

TEST(Analytics, CountsSessionsAndPlayTime) {
    TemporaryFolder stored;
    for (int run = 1; run <= 2; ++run) {
        TestWorld world(stored.path);
        using PellionCOnline::Analytics::Analytics;
        EXPECT_EQ(Analytics::SessionNumber(), run);
        // Asking again within one run must not count another session.
        EXPECT_EQ(Analytics::SessionNumber(), run);
        Analytics::SetTotalPlaytimeSec(86400 * 5 / 2 + 59);
        EXPECT_EQ(Analytics::TotalPlaytimeMin(), 3600);
        EXPECT_EQ(Analytics::DaysInGame(), 4);
        world.Quit();
    }
}

}  // namespace
}  // namespace game
