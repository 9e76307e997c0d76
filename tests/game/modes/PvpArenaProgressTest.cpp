#include <gtest/gtest.h>

#include "engine/data/Preferences.h"
#include "game/modes/ArenaScene.h"
#include "modes/arena/pvp/PvpArenaAreaProgress.h"
#include "modes/arena/pvp/PvpArenaLeaderboard.h"

namespace game {
namespace {

TEST(PvpArenaProgress, IsKeptFromOneRunToTheNext) {
    TemporaryFolder stored;
    {
        ArenaScene scene(stored.path);
        EXPECT_EQ(scene.Arena().Money->Count, 10000);
        PvpArenaDataHandler& progress = scene.Progress();
        int changes = 0;
        PvpArenaDataHandler::PlayerLevelChanged->Add([&] { ++changes; });
        EXPECT_FALSE(progress.IsUnlocked("Axeman", 0)) << "nobody knows him yet";
        progress.AddWatchedAd("Axeman");
        EXPECT_TRUE(progress.IsUnlocked("Axeman", 1));
        EXPECT_FALSE(progress.IsUnlocked("Axeman", 2));
        for (const char* id : {"A", "B", "C", "D", "E"}) progress.UnlockCharacter(id);
        EXPECT_EQ(progress.GetPlayerLevel(), 2) << "who is half earned counts";
        EXPECT_EQ(changes, 1);
        progress.UnlockCharacter("Axeman");
        EXPECT_EQ(progress.GetWatchedAds("Axeman"), 1);
        progress.AddWins(4);
        scene.Arena().Money->Spend(2500);
    }
    ArenaScene scene(stored.path);
    EXPECT_TRUE(scene.Progress().IsUnlocked("Axeman", 9));
    EXPECT_EQ(scene.Progress().GetWins(), 4);
    EXPECT_EQ(scene.Progress().GetPlayerLevel(), 2);
    EXPECT_EQ(scene.Arena().Money->Count, 17500) << "every start brings 10,000";
}

TEST(PvpArenaProgress, ThePlaceOnlyGetsBetter) {
    ArenaScene scene;
    auto& board = GameObject::Create("Board").AddComponent<PvpArenaLeaderboard>();
    std::vector<PvpArenaPlayerData> rivals;
    for (int i = 0; i < 20; ++i) rivals.push_back({"Rival", 140, 10000 + 100 * (19 - i)});
    scene.Progress().SavePvpArenaPlayerData(rivals);
    struct Case {
        int before, points, after;
    };
    const Case cases[] = {{0, 0, 250},     {0, 32, 250},    {0, 33, 249},    {250, 66, 248}, {250, 6566, 52},
                          {250, 6567, 51}, {250, 6600, 50}, {50, 6617, 49},  {51, 7093, 21}, {21, 9999, 21},
                          {21, 10000, 20}, {7, 0, 7},       {250, 11900, 1}, {1, 0, 1}};
    for (const auto& [before, points, after] : cases) {
        scene.Progress().AddScorePoints(points - scene.Progress().GetScorePoints());
        scene.Progress().SetPlayerLeaderboardRank(before);
        board.RecalculateLeaderboardRanks();
        EXPECT_EQ(scene.Progress().PlayerRank(), after) << "from place " << before << " with " << points;
    }
}

TEST(PvpArenaProgress, TheBoardListsThePlayerAmongTheBest) {
    ArenaScene scene;
    scene.Enter();
    scene.Progress().SetPlayerLeaderboardRank(7);
    auto& board = *FindComponent<PvpArenaLeaderboard>(true);
    board.Show();
    const auto rows = board._itemsContainer->GetComponentsInChildren<PvpArenaLeaderboardItem>();
    ASSERT_GT(rows.size(), 7u);
    for (size_t i = 0; i < 8; ++i) EXPECT_EQ(rows[i]->_scoreText->GetText() == "0", i == 6) << i;
}

TEST(PvpArenaProgress, RivalsAreOutOfReachAtFirst) {
    ArenaScene scene;
    const int reward = scene.Arena().Config->WinScorePointsReward;
    const auto rivals = PvpArenaLeaderboard::GeneratePlayersData();
    ASSERT_EQ(rivals.size(), 20u);
    for (size_t i = 0; i < rivals.size(); ++i) {
        EXPECT_FALSE(rivals[i].Nickname.empty());
        EXPECT_EQ(rivals[i].Score % 10, 0);
        EXPECT_GE(rivals[i].Score, int(2.8f * float(reward * 130)) - 10);
        EXPECT_LE(rivals[i].Score, 3 * reward * 150);
        EXPECT_LE(rivals[i].Score, rivals[i > 0 ? i - 1 : 0].Score);
    }
}

TEST(PvpArenaProgress, AreasHaveThreeStagesAndThenFive) {
    const std::array<int, 4> cases[] = {{1, 1, 1, 3}, {3, 1, 3, 3},  {4, 2, 1, 5},
                                        {8, 2, 5, 5}, {13, 3, 5, 5}, {14, 4, 1, 5}};
    for (const auto& [progress, area, stage, stages] : cases) {
        const auto at = PvpArenaStage::Of(progress);
        EXPECT_EQ(at.area, area) << progress;
        EXPECT_EQ(at.stage, stage) << progress;
        EXPECT_EQ(at.stages, stages) << progress;
    }
}

TEST(PvpArenaProgress, HigherLevelsFightWithMore) {
    ArenaScene scene;
    GetScenes().LoadNow(PvpArenaLoader::ArenaMap);
    SpawnSpotsHandler& spots = *scene.Units()._spawnSpotsHandler;
    const float step = spots._distanceBetweenSpots;
    struct Case {
        int level;
        std::vector<float> secondRow;  // places in the second row, in steps from the middle
    };
    const Case cases[] = {{1, {}},
                          {9, {}},
                          {10, {0}},
                          {19, {0}},
                          {20, {-0.5f, 0.5f}},
                          {30, {-1, 0, 1}},
                          {40, {-1.5f, -0.5f, 0.5f, 1.5f}}};
    for (const auto& [level, secondRow] : cases) {
        spots.RefreshPlayerActiveSpots(level);
        ASSERT_EQ(spots.ActivePlayerSpots.size(), 5 + secondRow.size()) << level;
        for (size_t i = 0; i < secondRow.size(); ++i)
            EXPECT_FLOAT_EQ(spots.ActivePlayerSpots[5 + i]->transform.LocalPosition().x, secondRow[i] * step) << level;
    }
    spots.RefreshPlayerActiveSpots(1000);
    EXPECT_EQ(spots.ActivePlayerSpots.size(), 15u);
}

}  // namespace
}  // namespace game
