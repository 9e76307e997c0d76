/*
 * Runs monster hunts through rounds, pauses and their end, first for one player without a room,
 * then for several who share one. In a room each player has a hunt of his own, and the helper
 * class switches to a player before it asks or acts for him, so the tests can compare what
 * everybody sees. News needs time to get round, which is why changes are followed by 0.7 or 0.8
 * seconds before the next check.
 */
#include "modes/Match.h"

#include <gtest/gtest.h>

#include "core/CustomGameplayTools.h"
#include "game/actors/ActorRoom.h"
#include "game/modes/MonsterHunt.h"

namespace game {
namespace {

TEST(Match, WorksAloneWithoutARoom) {
    TestWorld world;
    auto& hunt =
        GameObject::Create("Hunt").AddComponent<MonsterHunt>([](MonsterHunt& made) { made.fewestPlayers = 1; });
    std::string seen;
    for (int second = 0; second < 50; ++second) {
        // One character for each second. The phase is the index into the text, so 1 gives R, 2 a
        // dot and 3 O; 20 + 5 + 20 + 2 characters make the 47 that are compared below.
        world.RunSeconds(1);
        seen += "-R.O"[hunt.CurrentPhase()];
    }
    EXPECT_EQ(seen.substr(0, 47), std::string(20, 'R') + std::string(5, '.') + std::string(20, 'R') + "OO");
    EXPECT_EQ(hunt.round, 2);
    EXPECT_EQ(hunt.TimeLeft(), 0);
}

class HuntRoom : public ActorRoom {
public:
    explicit HuntRoom(int players) : ActorRoom(players) {
        for (int player = 0; player < players; ++player) Begin(player);
        RunSeconds(0.7);
    }
    void Begin(int player) {
        auto as = As(player);
        // A hunt is later found by the player's number, so players must begin in the order of
        // their numbers, without a gap.
        hunts.emplace_back(GameObject::Create("Hunt").AddComponent<MonsterHunt>());
    }
    int ComeLate() {
        const int player = AddPlayer();
        Furnish(player);
        Join();
        Begin(player);
        RunSeconds(0.7);
        return player;
    }
    // Round, phase and number of dead monsters, as this player sees them.
    std::string Seen(int player) {
        auto as = As(player);
        const MonsterHunt& hunt = *hunts[player];
        return std::to_string(hunt.round) + "-R.O"[hunt.CurrentPhase()] + std::to_string(hunt.fallen.Of(hunt.round));
    }
    double TimeLeft(int player) {
        auto as = As(player);
        return hunts[player]->TimeLeft();
    }
    bool Decides(int player) {
        auto as = As(player);
        return hunts[player]->DecidesHere();
    }
    void Kill(int player, int view) {
        auto as = As(player);
        CustomGameplayTools::InvokeActionForAllGameTypes("ToolGunDie", Actor(player, view));
        RunSeconds(0.7);
    }
    std::vector<Ref<MonsterHunt>> hunts;
};

TEST(Match, GoesOnForAllWhoeverLeavesOrComes) {
    HuntRoom room(3);
    const int first = room.Spawn(1, GameObjectType::CameraMan, {0, 0, 0});
    const int second = room.Spawn(1, GameObjectType::CameraMan, {5, 0, 0});
    room.SetLine(2, 0.15, 0.05, 0.1);
    room.Kill(2, first);
    for (int player : {0, 1, 2}) EXPECT_EQ(room.Seen(player), "1R1") << player;

    room.RunSeconds(5);
    const double left = room.TimeLeft(1);
    room.Client(0).LeaveRoom();
    room.RunSeconds(0.7);
    const int late = room.ComeLate();
    EXPECT_FALSE(room.Decides(late));
    EXPECT_NEAR(room.TimeLeft(1), room.TimeLeft(late), 0.1);
    EXPECT_LT(room.TimeLeft(1), left) << "it does not begin anew";
    room.Kill(late, second);
    for (int player : {1, 2, late}) EXPECT_EQ(room.Seen(player), "1R2") << player;

    // Each step ends 0.9 seconds after the phase is over. Both dead still count in the pause of
    // round 1, round 2 starts from 0, and the round stays 2 when all is over.
    for (const char* next : {"1.2", "2R0", "2O0"}) {
        room.RunSeconds(room.TimeLeft(1) + 0.9);
        for (int player : {1, 2, late}) EXPECT_EQ(room.Seen(player), next) << player;
    }
}

TEST(Match, PassesToTheNextInLineWhileSomebodyIsAway) {
    HuntRoom room(3);
    const auto tell = [&](int player, const char* what, bool on) {
        auto as = room.As(player);
        Realtime().Me().Set(what, on);
        room.RunSeconds(0.8);
    };
    const auto who = [&] {
        return std::string{char('0' + room.Decides(0)), char('0' + room.Decides(1)), char('0' + room.Decides(2))};
    };
    EXPECT_EQ(who(), "100");
    tell(0, "IsWatchingAd", true);
    EXPECT_EQ(who(), "010");
    tell(1, "IsSuspended", true);
    EXPECT_EQ(who(), "001");
    // With all three away nobody takes over, so the last one keeps deciding. Player 0 decides
    // again once he is back, since he is first in line.
    tell(2, "IsSuspended", true);
    EXPECT_EQ(who(), "001") << "nobody else is there";
    tell(0, "IsWatchingAd", false);
    EXPECT_EQ(who(), "100");
    {
        // Player 1 does not decide here, so both his own round and the phase he writes into the
        // room must give way. About 4.6 seconds of the hunt have passed by the check, so round 1
        // is still running.
        auto as = room.As(1);
        room.hunts[1]->round = 7;
        Realtime().CurrentRoom()->Set("Hunt.Phase", MonsterHunt::Over);
    }
    room.RunSeconds(0.7);
    for (int player : {0, 1, 2}) EXPECT_EQ(room.Seen(player), "1R0") << player << ": only who decides counts";
}

}  // namespace
}  // namespace game
