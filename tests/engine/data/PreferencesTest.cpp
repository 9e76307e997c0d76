#include "engine/data/Preferences.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/data/Files.h"
#include "support/TestWorld.h"

using namespace engine;

TEST(Preferences, LastFromRunToRun) {
    TemporaryFolder folder;
    {
        TestWorld world(folder.path);
        Preferences().SetInt("lives", 3);
        Preferences().SetFloat("volume", 1);
        Preferences().SetText("name", "Bob \"\n");
        Preferences().SetInt("old", 0);
        Preferences().SetText("old", "");
        Preferences().SetInt("gone", 1);
        Preferences().Delete("gone");
    }
    TestWorld world(folder.path);
    EXPECT_EQ(Preferences().GetInt("lives"), 3);
    EXPECT_EQ(Preferences().GetFloat("volume"), 1);
    EXPECT_EQ(Preferences().GetText("name"), "Bob \"\n");
    EXPECT_FALSE(Preferences().Has("gone"));
    // A value of another kind counts as missing.
    EXPECT_EQ(Preferences().GetInt("volume", 7), 7);
    EXPECT_EQ(Preferences().GetFloat("lives", 0.5f), 0.5f);
    EXPECT_EQ(Preferences().GetInt("old", 7), 7);
    EXPECT_TRUE(Preferences().Has("old"));
    Preferences().DeleteAll();
    EXPECT_FALSE(Preferences().Has("lives"));
}

TEST(Preferences, SavesWhileTheGameRuns) {
    TestWorld world;
    Preferences().SetInt("coins", 5);
    world.RunRealSeconds(6);
    std::string stored;
    for (int i = 0; i < 500 && stored.empty(); ++i, usleep(10000))
        stored = Files::Read(Files::Root() / "Preferences.json").value_or("");
    EXPECT_NE(stored.find("\"coins\": 5"), std::string::npos);

    Preferences().SetInt("coins", 6);
    EXPECT_TRUE(Preferences().Save());
    stored = *Files::Read(Files::Root() / "Preferences.json");
    EXPECT_NE(stored.find("\"coins\": 6"), std::string::npos);
}

TEST(Preferences, TwoGamesKeepEachOthersChanges) {
    const TemporaryFolder folder;
    const auto write = [&](const auto& change) {
        TestWorld world(folder.path);
        change();
    };
    write([] {
        Preferences().SetInt("coins", 5);
        Preferences().SetInt("old", 1);
    });
    TestWorld first(folder.path);
    Preferences().SetInt("coins", 9);
    Preferences().Delete("old");
    {
        TestWorld second(folder.path);
        Preferences().SetFloat("volume", 0.5f);
        Preferences().SetText("name", "Bob");
    }
    EXPECT_TRUE(Preferences().Save());
    TestWorld later(folder.path);
    EXPECT_EQ(Preferences().GetInt("coins"), 9);
    EXPECT_FALSE(Preferences().Has("old"));
    EXPECT_EQ(Preferences().GetFloat("volume"), 0.5f);
    EXPECT_EQ(Preferences().GetText("name"), "Bob");
}

TEST(Preferences, SetsADamagedFileAside) {
    TemporaryFolder folder;
    const auto file = folder.path / "Preferences.json";
    ASSERT_TRUE(Files::Write(file, R"({"ints":{"coins":500)"));
    {
        TestWorld world(folder.path);
        Preferences().SetInt("coins", 1);
        EXPECT_TRUE(world.Logged(LogKind::Error, "preferences"));
    }
    EXPECT_EQ(Files::Read(folder.path / ".Preferences.json.1.damaged"), R"({"ints":{"coins":500)");
    TestWorld world(folder.path);
    EXPECT_EQ(Preferences().GetInt("coins"), 1);
}

TEST(Preferences, KeepsTheGoodValuesOfADamagedFile) {
    TemporaryFolder folder;
    const std::string damaged =
        R"({"ints":{"coins":500,"age":"old","lives":"3"},"floats":{"volume":0.1,"size":[1]},"texts":{"name":"Bob"}})";
    ASSERT_TRUE(Files::Write(folder.path / "Preferences.json", damaged));
    for (int run = 0; run < 2; ++run) {
        TestWorld world(folder.path);
        EXPECT_EQ(Preferences().GetInt("coins"), 500);
        EXPECT_EQ(Preferences().GetInt("lives"), 3);
        EXPECT_FALSE(Preferences().Has("age"));
        EXPECT_EQ(Preferences().GetFloat("volume"), 0.1f);
        EXPECT_EQ(Preferences().GetText("name"), "Bob");
        EXPECT_EQ(world.Logged(LogKind::Error, "preferences"), run == 0);
    }
    EXPECT_EQ(Files::Read(folder.path / ".Preferences.json.1.damaged"), damaged);
}
