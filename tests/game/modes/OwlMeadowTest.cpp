#include <gtest/gtest.h>

#include "core/Analytics.h"
#include "core/Layers.h"
#include "economy/daily/DailyRewardsManager.h"
#include "engine/base/Scenes.h"
#include "game/modes/ArenaScene.h"
#include "game/online/OnlineWorld.h"
#include "modes/ModeRules.h"
#include "modes/arena/pvp/PvpArenaDoors.h"
#include "modes/party/OwlMatch.h"
#include "modes/party/OwlOffer.h"
#include "online/session/NetPlayer.h"
#include "support/TestRoom.h"

namespace game {
namespace {

using Phase = OwlMatch::Phase;

class OwlRoom : public TestRoom {
public:
    explicit OwlRoom(int players) : TestRoom(players) {
        for (int player = 0; player < players; ++player) Prepare(player);
        Join({.name = "room"});
        for (int player = 0; player < players; ++player) Enter(player);
        RunSeconds(4);  // nobody is spared any more
    }
    int ComeLate() {
        const int player = AddPlayer();
        Prepare(player);
        Join();
        Enter(player);
        RunSeconds(2);
        return player;
    }
    NetPlayer& Own(int player) {
        auto as = As(player);
        return *NetPlayer::Instance();
    }
    void Go(int player, Vector3 place) {
        {
            auto as = As(player);
            NetPlayer::Instance()->MoveTo(place);
        }
        RunSeconds(0.5);
    }

    OwlMatch& Match(int player) {
        auto as = As(player);
        return *OwlMatch::Instance();
    }
    // Phase, light and whether the hedge stands, as this player sees them.
    std::string Seen(int player) {
        auto as = As(player);
        const OwlMatch& match = *OwlMatch::Instance();
        return std::string(1, "-PRB"[match.CurrentPhase()]) + (match.IsRed() ? "red" : "") +
               (match.startWall->ActiveSelf() ? "|" : "");
    }
    double Left(int player) {
        auto as = As(player);
        return OwlMatch::Instance()->TimeLeft();
    }
    bool Decides(int player) {
        auto as = As(player);
        return OwlMatch::Instance()->DecidesHere();
    }
    bool Lives(int player) {
        auto as = As(player);
        return NetPlayer::Instance() && NetPlayer::Instance()->IsAlive();
    }
    bool MayBuild(int player) {
        auto as = As(player);
        return ModeRules::Current().MayPlace({0, 0, 0});
    }
    void WaitFor(int player, const std::string& state) {
        for (int i = 0; i < 4000 && Seen(player) != state; ++i) RunSeconds(0.1);
        ASSERT_EQ(Seen(player), state);
    }

private:
    void Prepare(int player) {
        auto as = As(player);
        SetUpCollisionLayers();
        TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
        GameObject::Create("NetCore").AddComponent<TarnwickOnline::NetCore>();
        TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::SquidGame;
        Realtime().SetQueuePaused(true);
    }
    void Enter(int player) {
        auto as = As(player);
        GetScenes().LoadNow("OwlMeadow", SceneMode::Added);
        GetScenes().LoadNow("MainGameplay_Online", SceneMode::Added);
        Realtime().SetQueuePaused(false);
    }
};

TEST(OwlMeadow, WhoMovesWhileTheOwlLooksIsOutAndTheOthersGoOn) {
    OwlRoom room(3);
    for (int player : {0, 1, 2}) {
        EXPECT_EQ(room.Seen(player), "P|") << player;
        EXPECT_FALSE(room.MayBuild(player));
    }
    room.WaitFor(0, "R");
    room.Go(1, {0, 0.2f, -10});
    EXPECT_TRUE(room.Lives(1)) << "the light is green";
    room.WaitFor(0, "Rred");
    room.RunSeconds(0.6);
    for (int player : {0, 1, 2}) EXPECT_EQ(room.Seen(player), "Rred") << player;
    room.Go(1, {0, 0.2f, -8});
    EXPECT_FALSE(room.Lives(1));
    EXPECT_TRUE(room.Lives(0) && room.Lives(2));

    room.WaitFor(0, "R");
    for (int player : {0, 2}) room.Go(player, {player * 2.0f, 0.2f, 39});
    room.RunSeconds(2);
    for (int player : {0, 1, 2}) {
        EXPECT_EQ(room.Seen(player), "B") << player << ": all who still run are in the nest";
        EXPECT_TRUE(room.MayBuild(player));
    }
    EXPECT_TRUE(room.Lives(0) && room.Lives(2));

    room.RunSeconds(room.Left(0) + 2);
    for (int player : {0, 2}) {
        EXPECT_EQ(room.Seen(player), "P|") << player;
        EXPECT_LT(room.Own(player).transform.Position().z, -33) << "behind the hedge again";
        EXPECT_FALSE(room.Match(player).HasFinished(player + 1));
    }
}

TEST(OwlMeadow, WhoIsStillOnTheFieldAtTheEndIsOut) {
    OwlRoom room(2);
    room.WaitFor(0, "R");
    room.Go(1, {0, 0.2f, 39});
    room.RunSeconds(room.Left(0) + 1);
    EXPECT_EQ(room.Seen(1), "B") << "it lasts until then, since who decides has not finished";
    EXPECT_FALSE(room.Lives(0));
    EXPECT_TRUE(room.Lives(1));
}

TEST(OwlMeadow, GoesOnInEachPhaseWhenWhoDecidesIsAwayOrLeaves) {
    for (const char* state : {"P|", "R", "B"}) {
        OwlRoom room(3);
        room.WaitFor(0, state);
        {
            auto as = room.As(0);
            Realtime().Me().Set("IsWatchingAd", true);
        }
        const double left = room.Left(1);
        room.RunSeconds(1);
        EXPECT_TRUE(room.Decides(1)) << state;
        EXPECT_NEAR(room.Left(1), left - 1, 0.3) << state;
        room.Client(1).LeaveRoom();
        room.RunSeconds(1);
        const int late = room.ComeLate();
        EXPECT_EQ(room.Seen(late).front(), state[0]);
        EXPECT_EQ(room.Seen(late), room.Seen(2)) << state;
        EXPECT_NEAR(room.Left(late), room.Left(2), 0.2) << state;
        EXPECT_LT(room.Left(2), left - 2) << state << ": it does not begin anew";
    }
}

TEST(OwlMeadow, TheMenuInvitesToItOnceAndAfterTheArena) {
    ArenaScene scene;
    GetScenes().LoadNow("MainMenu");
    const auto* offer = FindComponent<OwlOffer>();
    const auto* arena = FindComponent<PvpArenaTryPopupUI>();
    ASSERT_TRUE(offer && arena);
    for (const auto& [session, shown] : {std::pair(1, false), {2, false}, {2, true}, {2, false}, {3, false}}) {
        PellionCOnline::Analytics::Analytics::SetSessionNumber(session);
        DailyRewardsManager::OnWindowClosed->Raise();
        scene.RunSeconds(1);
        EXPECT_EQ(offer->panel->ActiveSelf(), shown) << "session " << session;
        EXPECT_FALSE(offer->panel->ActiveSelf() && arena->_panel->ActiveSelf());
        if (shown) offer->closeButton->OnClick();
        if (arena->_panel->ActiveSelf()) arena->_closeButton->OnClick();
        scene.RunSeconds(1);
    }
}

}  // namespace
}  // namespace game
