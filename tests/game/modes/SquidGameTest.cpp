#include <gtest/gtest.h>

#include <algorithm>
#include <limits>
#include <tuple>

#include "catalogue/GameObjectManager.h"
#include "core/Analytics.h"
#include "core/Layers.h"
#include "core/ModeRules.h"
#include "economy/daily/DailyRewardsManager.h"
#include "economy/shop/Shop.h"
#include "engine/base/Scenes.h"
#include "engine/data/Files.h"
#include "engine/input/Input.h"
#include "game/modes/ArenaScene.h"
#include "game/online/OnlineWorld.h"
#include "modes/arena/pvp/PvpArenaDoors.h"
#include "modes/party/redlight/SquidGameHandler_GreenRedLightRoom.h"
#include "modes/party/redlight/SquidGamePopupUI.h"
#include "modes/party/redlight/SquidGameUI.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"
#include "online/lobby/GameMode.h"
#include "online/lobby/MainMenu.h"
#include "online/session/NetPlayer.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "online/session/hud/bl_KillFeedUI.h"
#include "player/ChangeWeaponPanel.h"
#include "player/RespawnButton.h"
#include "player/ShootButton.h"
#include "player/ViewController.h"
#include "support/TestRoom.h"
#include "vehicles/IVehicle.h"

namespace game {
namespace {

using Handler = SquidGameHandler_GreenRedLightRoom;

class SquidRoom : public TestRoom {
public:
    explicit SquidRoom(int players) : TestRoom(players) {
        for (int player = 0; player < players; ++player) Prepare(player);
        Join({.name = "room"});
        for (int player = 0; player < players; ++player) Enter(player);
        RunSeconds(4);  // until the players can be hurt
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
    // Hit points that a shot of `player` takes from `victim`.
    int Wounds(int player, int victim) {
        const int whole = Own(victim).Health->GetHealth();
        {
            auto as = As(player);
            NetPlayer::Of(victim + 1)->TakeHit({.amount = 5, .cause = TarnwickOnline::DamageCause::Player});
        }
        RunSeconds(0.3);
        return whole - Own(victim).Health->GetHealth();
    }
    void Go(int player, Vector3 place) {
        {
            auto as = As(player);
            NetPlayer::Instance()->MoveTo(place);
        }
        RunSeconds(0.5);
    }

    Handler& Match(int player) {
        auto as = As(player);
        return *Handler::Instance();
    }
    // Phase, light and whether the wall stands, as this player sees them.
    std::string Seen(int player) {
        auto as = As(player);
        const Handler& match = *Handler::Instance();
        return std::string(1, "-PRB"[match.CurrentPhase()]) + (match.RedLightEnabled() ? "red" : "") +
               (match._startWall->ActiveSelf() ? "|" : "");
    }
    double Left(int player) {
        auto as = As(player);
        return Handler::Instance()->TimeLeft();
    }
    bool Decides(int player) {
        auto as = As(player);
        return Handler::Instance()->DecidesHere();
    }
    bool Lives(int player) {
        auto as = As(player);
        return NetPlayer::Instance() && NetPlayer::Instance()->IsAlive();
    }
    bool MayBuild(int player) {
        auto as = As(player);
        return ModeRules::Current().MayPlace({0, 0, 0});
    }
    // Returns what this player has in his hands after he has pressed the buttons for his gun and his tools.
    std::string Hands(int player) {
        auto as = As(player);
        std::string seen;
        auto& row = *ChangeWeaponPanel::Instance();
        for (const auto& button : {row.toolsButton, row.gravyGunButton, row.mainGunButton}) {
            if (!button->gameObject.ActiveInHierarchy()) continue;
            button->OnClick();
            RunSeconds(1);
            const HandTool held = NetPlayer::Instance()->InHand();
            seen += held == HandTool::Melee ? "crowbar " : held == HandTool::Firearm ? "gun " : "tool ";
        }
        return seen;
    }
    // Shots that were heard on this device, one source for each.
    int Shots(int player) {
        const Handler& match = Match(player);
        return int(std::ranges::count_if(match._shotSounds, [](auto& shot) { return shot->gameObject.ActiveSelf(); }));
    }
    // Lets this player place a piano in front of his feet.
    void PlacePiano(int player) {
        auto as = As(player);
        NetPlayer& own = *NetPlayer::Instance();
        own.Take(HandTool::GravityGun);
        RunSeconds(0.6);
        const Task<> selection = GameObjectManager::Instance()->SetCurrentGO(GameObjectType::Piano);
        ASSERT_TRUE(RunUntil([&] { return selection.IsDone(); }));
        own.LookAlong(Quaternion::Euler(30, 0, 0));
        RunSeconds(0.1);
        Pointer finger;
        ShootButton::Instance()->OnPointerDown(finger);
        RunSeconds(0.1);
        ShootButton::Instance()->OnPointerUp(finger);
        RunSeconds(1.5);
    }
    int Things(int player) {
        auto as = As(player);
        return int(FindComponents<RealtimeAssetBundleHandler>(true).size());
    }
    void WaitFor(int player, const std::string& state) {
        for (int i = 0; i < 4000 && Seen(player) != state; ++i) PassSeconds(0.1);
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
        {
            auto as = As(player);
            GetScenes().LoadNow("SquidGame", SceneMode::Added);
        }
        Step();
        auto as = As(player);
        GetScenes().LoadNow("MainGameplay_Online", SceneMode::Added);
        Realtime().SetQueuePaused(false);
    }
};

TEST(SquidGame, WhoMovesWhileTheDollLooksIsOutAndTheOthersGoOn) {
    SquidRoom room(3);
    for (int player : {0, 1, 2}) {
        EXPECT_EQ(room.Seen(player), "P|") << player;
        EXPECT_FALSE(room.MayBuild(player));
    }
    EXPECT_EQ(room.Hands(2), "crowbar ");
    EXPECT_EQ(room.Wounds(0, 2), 0) << "all wait behind the hedge";
    room.WaitFor(0, "R");
    EXPECT_EQ(room.Hands(2), "crowbar ");
    EXPECT_EQ(room.Wounds(0, 2), 5);
    room.Go(1, {0, 0.2f, -10});
    EXPECT_TRUE(room.Lives(1)) << "the light is green";
    room.WaitFor(0, "Rred");
    room.RunSeconds(0.6);
    for (int player : {0, 1, 2}) EXPECT_EQ(room.Seen(player), "Rred") << player;
    room.Go(1, {0, 0.2f, -8});
    EXPECT_FALSE(room.Lives(1));
    EXPECT_TRUE(room.Lives(0) && room.Lives(2));
    for (int player : {0, 1, 2}) EXPECT_EQ(room.Shots(player), 1) << player;
    {
        auto as = room.As(2);
        for (int i = 0; i < 10; ++i)
            ViewOf(Handler::Instance()->gameObject)->Call("PlaySoundOnShotRPC", Target::Others);
    }
    room.Settle();
    EXPECT_EQ(room.Shots(0), 2) << "nobody fires a salvo at all ears";
    for (int player : {0, 2}) {
        auto as = room.As(player);
        std::string story;
        for (const auto* line : FindComponents<TarnwickOnline::bl_KillFeedUIBinding>())
            for (const auto* text : line->GetComponentsInChildren<Text>()) story += text->GetText() + " ";
        EXPECT_EQ(story, "Player 1 killed by the owl ") << player;
    }

    room.WaitFor(0, "R");
    const auto reads = [&](int player) {
        room.RunSeconds(0.1);
        auto as = room.As(player);
        const auto& screen = *FindComponent<SquidGameUI>();
        const bool light = screen._greenLight->ActiveSelf() || screen._redLight->ActiveSelf();
        return screen._goal->GetText() + (light ? " and a light" : "");
    };
    room.Go(0, {0, 0.2f, 39});
    EXPECT_EQ(reads(0), "You made it!");
    EXPECT_EQ(reads(2), "Reach the owl's nest! and a light");
    room.Go(2, {4, 0.2f, 39});
    room.RunSeconds(2);
    for (int player : {0, 1, 2}) {
        EXPECT_EQ(room.Seen(player), "B") << player << ": all who still run are at the finish";
        EXPECT_TRUE(room.MayBuild(player));
    }
    EXPECT_TRUE(room.Lives(0) && room.Lives(2));

    EXPECT_EQ(room.Hands(2), "tool tool crowbar ");
    room.Own(2).TakeGunLike(Ombrevo::Kestrune::WeaponType::P90);
    room.RunSeconds(1);
    EXPECT_EQ(room.Hands(2), "tool tool gun ");
    for (int player : {0, 2}) room.PlacePiano(player);
    for (int player : {0, 1, 2}) EXPECT_EQ(room.Things(player), 2) << player;
    room.PassSeconds(room.Left(0) + 2);
    for (int player : {0, 1, 2}) EXPECT_EQ(room.Things(player), 0) << player << ": the map is empty again";
    for (int player : {0, 2}) {
        EXPECT_EQ(room.Seen(player), "P|") << player;
        EXPECT_LT(room.Own(player).transform.Position().z, -33) << "behind the wall again";
        EXPECT_FALSE(room.Match(player).HasFinished(player + 1));
    }
    const auto drawsGun = [&] {
        auto as = room.As(2);
        for (int tap = 0; tap < 2; ++tap) ChangeWeaponPanel::Instance()->mainGunButton->OnClick();
        room.RunSeconds(1);
        return room.Own(2).InHand() == HandTool::Firearm;
    };
    EXPECT_FALSE(drawsGun()) << "all wait behind the hedge";
    room.WaitFor(0, "R");
    EXPECT_TRUE(drawsGun());
}

// The run ends at the moment when the last player reaches the finish, so he can't read it on the run's clock.
TEST(SquidGame, WhoMadeItIsToldWhenTheRunEnds) {
    for (const bool reaches : {true, false}) {
        SquidRoom room(1);
        room.WaitFor(0, "R");
        reaches ? room.Go(0, {0, 0.2f, 39}) : room.PassSeconds(room.Left(0));
        room.RunSeconds(1);
        EXPECT_EQ(room.Seen(0), "B");
        EXPECT_EQ(room[0].Logged(LogKind::Info, "You made it!"), reaches);
    }
}

TEST(SquidGame, WhoDiesWhileAFriendIsAtTheFinishMayRunAgain) {
    SquidRoom room(3);
    room.WaitFor(0, "R");
    room.Go(0, {0, 0.2f, 39});
    room.WaitFor(0, "Rred");
    room.RunSeconds(0.6);
    for (int player : {1, 2}) room.Go(player, {4.0f * float(player), 0.2f, -8});
    room.RunSeconds(2);
    ASSERT_FALSE(room.Lives(1) || room.Lives(2));
    EXPECT_EQ(room.Seen(1).front(), 'R');
    {
        auto as = room.As(1);
        FindComponent<RespawnButton>(true)->Click();
    }
    room.RunSeconds(3);
    room.WaitFor(0, "R");
    room.Go(1, {4, 0.2f, 39});
    room.RunSeconds(1);
    EXPECT_EQ(room.Seen(1), "B") << "nobody runs any more";
}

TEST(SquidGame, WhoLetsGoWhenHeSeesTheRedLightLives) {
    SquidRoom room(1);
    room.WaitFor(0, "R");
    const auto runUntilRedFor = [&](double seconds) {
        {
            auto as = room.As(0);
            Input().Press(Key::W);
        }
        for (int i = 0; i < 2000 && room.Seen(0) != "Rred"; ++i) room.Step();
        room.RunSeconds(seconds);
        {
            auto as = room.As(0);
            Input().Release(Key::W);
        }
        room.RunSeconds(1);
        return room.Lives(0);
    };
    EXPECT_TRUE(runUntilRedFor(0.35));
    room.Go(0, {0, 0.2f, -30});
    EXPECT_FALSE(runUntilRedFor(0.8));
}

TEST(SquidGame, NobodyWaitsLongForAPlayerWhoDoesNotStartAgain) {
    for (const int dead : {0, 1}) {  // the host, a guest
        SquidRoom room(2);
        room.WaitFor(0, "R");
        room.Go(1 - dead, {0, 0.2f, 39});
        room.WaitFor(0, "Rred");
        room.RunSeconds(0.6);
        room.Go(dead, {4, 0.2f, -8});
        room.RunSeconds(1);
        ASSERT_FALSE(room.Lives(dead));
        room.PassSeconds(15);
        EXPECT_EQ(room.Seen(1).front(), 'R');
        room.PassSeconds(8);
        EXPECT_EQ(room.Seen(1), "B") << dead;
    }
}

TEST(SquidGame, TheRunEndsWhenTheLastRunnerLeaves) {
    for (const int runner : {0, 2}) {  // the host, a guest
        SquidRoom room(3);
        room.WaitFor(0, "R");
        for (const int player : {0, 1, 2})
            if (player != runner) room.Go(player, {4.0f * float(player), 0.2f, 39});
        EXPECT_EQ(room.Seen(1).front(), 'R');
        room.Client(runner).LeaveRoom();
        room.RunSeconds(1);
        EXPECT_EQ(room.Seen(1), "B") << runner;
    }
}

TEST(SquidGame, AGuestRunsOnWhenTheHostLeavesFromTheFinish) {
    SquidRoom room(2);
    room.WaitFor(0, "R");
    room.Go(0, {0, 0.2f, 39});
    room.RunSeconds(1);
    room.Client(0).LeaveRoom();
    room.RunSeconds(2);
    room.WaitFor(1, "R");
    room.Go(1, {4, 0.2f, 39});
    room.RunSeconds(1.5);
    EXPECT_EQ(room.Seen(1), "B");
}

// A jetpack could carry a player over the hedges.
TEST(SquidGame, NobodyFliesOverTheHedgesBeforeTheRunBegins) {
    SquidRoom room(1);
    const Vector3 middle{0, 5, -42};
    const auto fly = [&](Vector3 way) {
        {
            auto as = room.As(0);
            NetPlayer& own = *NetPlayer::Instance();
            own.MoveTo(middle + way * (way.x == 0 ? 7.0f : 19.0f));
            own.ApplyVelocity(way * 30 + Vector3::Up * 5);
        }
        room.RunSeconds(4);
        return room.Own(0).transform.Position() - middle;
    };
    for (const Vector3 way : {Vector3::Forward, Vector3::Back, Vector3::Left, Vector3::Right}) {
        const Vector3 end = fly(way);
        EXPECT_LT(std::abs(end.x), 22) << way.x << way.z;
        EXPECT_LT(std::abs(end.z), 10) << way.x << way.z;
    }
    room.WaitFor(0, "R");
    EXPECT_GT(fly(Vector3::Forward).z, 11) << "he flies as before";
}

TEST(SquidGame, WhoIsStillOnTheFieldAtTheEndIsOut) {
    SquidRoom room(2);
    room.WaitFor(0, "R");
    room.Go(1, {0, 0.2f, 39});
    room.PassSeconds(room.Left(0) + 1);
    EXPECT_EQ(room.Seen(1), "B") << "it lasts until then, since who decides has not finished";
    EXPECT_FALSE(room.Lives(0));
    EXPECT_TRUE(room.Lives(1));
}

TEST(SquidGame, GoesOnInEachPhaseWhenWhoDecidesIsAwayOrLeaves) {
    for (const char* state : {"P|", "R", "B"}) {
        SquidRoom room(3);
        room.WaitFor(2, state);
        const double begin = room.Left(2);
        double last = begin;
        const auto passesTo = [&](int next, const char* how) {
            room.RunSeconds(1);
            EXPECT_TRUE(room.Decides(next)) << state << ": " << how;
            EXPECT_NEAR(room.Left(2), last - 0.5, 0.8) << state << ": whole seconds are handed over: " << how;
            last = room.Left(2);
        };
        const auto watchesAd = [&](bool on) {
            auto as = room.As(0);
            Realtime().Me().Set("IsWatchingAd", on);
        };
        watchesAd(true);
        passesTo(1, "an ad");
        watchesAd(false);
        room[1].SetFocused(false);
        passesTo(0, "another window");
        room.Client(0).LeaveRoom();
        passesTo(2, "one has left, the other is still away");
        const int late = room.ComeLate();
        EXPECT_EQ(room.Seen(late).front(), state[0]);
        EXPECT_EQ(room.Seen(late), room.Seen(2)) << state;
        EXPECT_NEAR(room.Left(late), room.Left(2), 0.2) << state;
        EXPECT_LT(room.Left(2), begin - 3) << state << ": it does not begin anew";
    }
}

// When the run ends, one player is dead, one is shopping, and one drives. The host leaves, and a new player joins.
TEST(SquidGame, TheNextRunBeginsForAll) {
    SquidRoom room(5);
    constexpr int host = 0, dead = 1, buyer = 2, driver = 3, other = 4;
    room.WaitFor(host, "R");
    for (int player : {host, dead, buyer, driver, other}) room.Go(player, {4.0f * float(player) - 8, 0.2f, 39});
    room.WaitFor(host, "B");
    {
        auto as = room.As(driver);
        const auto shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
            GameObjectType::Buggy, {0, 0.6f, 0}, {}, false, false, "");
        room.RunSeconds(2);
        ViewController::Instance()->ActivateCar(*shell->GetComponentInChildren<IVehicle>(true));
    }
    room.RunSeconds(1);
    const auto isDriving = [&] {
        auto as = room.As(driver);
        return ViewController::Instance()->IsLocalVehicleViewActive();
    };
    ASSERT_TRUE(isDriving());
    room.PassSeconds(room.Left(host) - 2);
    {
        auto as = room.As(dead);
        NetPlayer::Instance()->Health->DoFallDamage(500);
    }
    {
        auto as = room.As(buyer);
        Shop::Instance()->Show();
    }
    room.RunSeconds(room.Left(host));
    const int late = room.ComeLate();
    room.Client(host).LeaveRoom();
    {
        auto as = room.As(dead);
        FindComponent<RespawnButton>(true)->Click();
    }
    room.RunSeconds(2);
    EXPECT_FALSE(isDriving());
    for (int player : {dead, buyer, driver, other, late}) {
        EXPECT_EQ(room.Seen(player), "P|") << player;
        ASSERT_TRUE(room.Lives(player)) << player;
        EXPECT_LT(room.Own(player).transform.Position().z, -33) << player;
        EXPECT_FALSE(room.Match(player).HasFinished(player + 1)) << player;
        EXPECT_EQ(room.Things(player), 0) << player;
    }
}

// In the break a guest has built a wall and lent a car to a friend whose line is slower, and the host steers a missile.
TEST(SquidGame, TheFieldIsEmptyForTheNextRun) {
    using BrevaltCOnline::BuildingPart;
    SquidRoom room(3);
    constexpr int host = 0, builder = 1, driver = 2;
    room.WaitFor(host, "R");
    for (int player : {host, builder, driver}) room.Go(player, {4.0f * float(player), 0.2f, 39});
    room.WaitFor(host, "B");
    room.SetLine(builder, 0.02, 0.005);
    room.SetLine(driver, 0.06, 0.005);
    int car = 0;
    {
        auto as = room.As(builder);
        const auto kit = BrevaltCOnline::BuildingManager::Instance();
        for (const float x : {-3.0f, 0.0f, 3.0f})
            kit->PlaceBuildingPart(kit->GetBuildingPartByName("Wall"), {x, 0, -20}, {}, Vector3::One);
        car = GameObjectManager::Instance()
                  ->SpawnNewObjectInRealtimeNetwork(GameObjectType::Buggy, {0, 0.6f, 0}, {}, false, false, "")
                  ->View()
                  .Id();
    }
    room.RunSeconds(2);
    {
        auto as = room.As(driver);
        ViewController::Instance()->ActivateCar(*Realtime().FindView(car)->GetComponentInChildren<IVehicle>(true));
    }
    room.PassSeconds(room.Left(host) - 4);
    {
        auto as = room.As(host);
        NetPlayer::Instance()->Take(HandTool::Stinger);
        NetPlayer::Instance()->LookAlong(Quaternion::Euler(-60, 0, 0));
        room.RunSeconds(1.5);
        Pointer finger;
        ShootButton::Instance()->OnPointerDown(finger);
        room.RunSeconds(0.1);
        ShootButton::Instance()->OnPointerUp(finger);
    }
    room.RunSeconds(0.5);
    const auto isAway = [&](int player) {
        auto as = room.As(player);
        return ViewController::Instance()->IsLocalVehicleViewActive();
    };
    const auto parts = [&](int player) {
        auto as = room.As(player);
        return FindComponents<BuildingPart>().size();
    };
    ASSERT_TRUE(isAway(host) && isAway(driver));
    for (int player : {host, builder, driver}) EXPECT_EQ(parts(player), 3u) << player;
    room.RunSeconds(room.Left(host) + 0.5);
    for (int player : {host, driver}) EXPECT_FALSE(isAway(player)) << player;
    room.RunSeconds(2.5);
    for (int player : {host, builder, driver}) {
        EXPECT_EQ(room.Seen(player), "P|") << player;
        EXPECT_EQ(room.Things(player), 0) << player;
        EXPECT_EQ(parts(player), 0u) << player;
        auto as = room.As(player);
        EXPECT_FALSE(Files::Exists(Files::Root() / "data_SquidGame_save.txt")) << "it would stand there next time";
    }
}

// The server gives him the seat only when the break is over.
TEST(SquidGame, WhoGetsIntoACarAtTheEndOfTheBreakRunsToo) {
    SquidRoom room(2);
    constexpr int host = 0, late = 1;
    room.WaitFor(host, "R");
    for (int player : {host, late}) room.Go(player, {4.0f * float(player), 0.2f, 39});
    room.WaitFor(host, "B");
    room.SetLine(late, 0.1);
    int car = 0;
    {
        auto as = room.As(host);
        car = GameObjectManager::Instance()
                  ->SpawnNewObjectInRealtimeNetwork(GameObjectType::Buggy, {0, 0.6f, 0}, {}, false, false, "")
                  ->View()
                  .Id();
    }
    room.RunSeconds(2);
    room.PassSeconds(room.Left(host) - 1);
    room.RunSeconds(room.Left(host));
    {
        auto as = room.As(late);
        ViewController::Instance()->ActivateCar(*Realtime().FindView(car)->GetComponentInChildren<IVehicle>(true));
    }
    room.RunSeconds(4);
    for (int player : {host, late}) EXPECT_EQ(room.Things(player), 0) << player;
    auto as = room.As(late);
    EXPECT_FALSE(ViewController::Instance()->IsLocalVehicleViewActive());
    EXPECT_LT(NetPlayer::Instance()->Whereabouts().z, -33);
}

// The device that decided before may have left any value in the room.
TEST(SquidGame, TheTimeThatIsHandedOverIsNeverLongerThanThePhase) {
    for (const auto& [time, state, length] :
         {std::tuple(1e6, "P|", 90), {std::numeric_limits<double>::quiet_NaN(), "R", 220}}) {
        SquidRoom room(2);
        {
            auto as = room.As(0);
            Handler::Instance()->SetEnabled(false);  // stops the host from writing the time
            Realtime().CurrentRoom()->Set("rRgLct", time);
        }
        room.RunSeconds(0.5);
        room.Client(0).LeaveRoom();
        room.RunSeconds(1);
        EXPECT_EQ(room.Seen(1), state);
        EXPECT_NEAR(room.Left(1), length - 0.7, 0.7);
    }
}

TEST(SquidGame, TheMenuInvitesToItOnceAndAfterTheArena) {
    ArenaScene scene;
    GetScenes().LoadNow("MainMenu");
    const auto* offer = FindComponent<SquidGamePopupUI>();
    const auto* arena = FindComponent<PvpArenaTryPopupUI>();
    ASSERT_TRUE(offer && arena);
    struct Case {
        int session;
        bool shown, playsOnline = true;
    };
    for (const auto& [session, shown, playsOnline] :
         {Case{1, false}, {2, false}, {2, false, false}, {2, true}, {2, false}, {3, false}}) {
        PellionCOnline::Analytics::Analytics::SetSessionNumber(session);
        TarnwickOnline::MainMenu::Instance()->IsMultiplayerEnabled = playsOnline;
        DailyRewardsManager::OnWindowClosed->Raise();
        scene.RunSeconds(1);
        EXPECT_EQ(offer->_panel->ActiveSelf(), shown) << "session " << session;
        EXPECT_FALSE(offer->_panel->ActiveSelf() && arena->_panel->ActiveSelf());
        if (shown) offer->_closeButton->OnClick();
        if (arena->_panel->ActiveSelf()) arena->_closeButton->OnClick();
        scene.RunSeconds(1);
    }
}

}  // namespace
}  // namespace game
