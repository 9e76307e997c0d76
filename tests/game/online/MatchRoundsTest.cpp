#include <gtest/gtest.h>

#include "catalogue/GameObjectManager.h"
#include "catalogue/MainKelvaryPanel.h"
#include "core/WindowOverGame.h"
#include "engine/data/Resources.h"
#include "engine/net/Wire.h"
#include "engine/ui/CanvasSystem.h"
#include "game/online/MapRoom.h"
#include "game/online/MatchRoom.h"
#include "modes/arena/TeamBattle.h"
#include "modes/arena/TeamKills.h"
#include "online/lobby/Leaderboard.h"
#include "online/lobby/TeamSelector.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_PlayerHealthManager.h"
#include "online/session/bl_RealtimeNetwork.h"
#include "online/session/hud/bl_KillFeedUI.h"
#include "online/session/hud/bl_RoundFinishScreen.h"
#include "online/session/match/MatchScorePanel.h"
#include "online/session/match/bl_CaptureOfFlag.h"
#include "online/session/match/bl_KickVotation.h"
#include "online/session/match/bl_KickVotationUI.h"
#include "online/session/match/bl_KillFeed.h"
#include "online/session/match/bl_MatchTimeManager.h"
#include "online/session/match/bl_ScoreboardPopUpMenu.h"
#include "player/ViewController.h"
#include "support/BareClient.h"
#include "vehicles/IVehicle.h"

namespace game {
namespace {

using namespace TarnwickOnline;
using Keys = PropertiesKeys;
constexpr auto alphas = TeamType::Alpha, deltas = TeamType::Delta;

RoomOptions RoomWith(ValueTable properties) { return {.name = "room", .properties = std::move(properties)}; }

// --- Everybody for himself ---

TEST(MatchRounds, EndWhenSomebodyReachesTheGoalAndBeginAnewForAll) {
    MatchRoom room(3, RoomWith({{"rG", 2}, {"rGpr", "Rounds"}}));
    for (int player : {0, 1, 2}) {
        auto as = room.As(player);
        EXPECT_TRUE(bl_MatchTimeManager::HaveTimeStarted()) << player;
        EXPECT_EQ(bl_GameManager::Instance()->GameMatchState(), MatchState::Playing) << player;
    }
    const auto kill = [&] {
        auto as = room.As(1);
        bl_Extensions::PostKill(Realtime().Me(), 1);
    };
    kill();
    room.Settle();
    {
        auto as = room.As(2);
        EXPECT_FALSE(bl_MatchTimeManager::Instance()->IsTimeUp());
    }
    kill();
    room.Settle();
    for (int player : {0, 1, 2}) {
        auto as = room.As(player);
        EXPECT_TRUE(bl_MatchTimeManager::Instance()->IsTimeUp()) << player;
        EXPECT_TRUE(bl_RoundFinishScreen::Instance()->content->ActiveSelf()) << player;
        EXPECT_EQ(bl_GameManager::Instance()->GameModeLogic->isLocalPlayerWinner(), player == 1);
    }
    {
        auto as = room.As(0);
        Realtime().LeaveRoom();  // the host leaves while all wait for the next round
    }
    room.RunSeconds(12);
    for (int player : {1, 2}) {
        auto as = room.As(player);
        EXPECT_FALSE(bl_MatchTimeManager::Instance()->IsTimeUp()) << player;
        EXPECT_EQ(bl_GameManager::Instance()->GameMatchState(), MatchState::Playing) << player;
        EXPECT_EQ(bl_Extensions::GetKills(Realtime().Me()), 0) << player;
        EXPECT_TRUE(NetPlayer::Instance()) << player;
        EXPECT_EQ(FindComponents<NetPlayer>(true).size(), 2u) << player;
    }
}

TEST(MatchRounds, TheirStarIsTheBestOfThoseWhoAreThere) {
    MatchRoom room(4);
    const char* names[] = {"Ann", "Bob", "Eve", "Dan"};
    for (int player : {0, 1, 2, 3}) {
        auto as = room.As(player);
        Realtime().Me().SetNickname(names[player]);
        bl_Extensions::PostKill(Realtime().Me(), player);
    }
    room.Settle();
    const auto star = [&](int seenBy) {
        auto as = room.As(seenBy);
        const auto panel = MatchScorePanel::Instance();
        const std::string text = panel->leader->ActiveSelf() ? panel->ScoreText->GetText() : "nobody";
        for (const char* name : names)
            if (text.find(name) != text.npos) return std::string(name);
        return text;
    };
    EXPECT_EQ(star(0), "Dan");
    EXPECT_EQ(star(room.ComeLate()), "Dan");
    for (const auto& [leaver, next] : {std::pair(3, "Eve"), {2, "Bob"}, {1, "nobody"}}) {
        room.Client(leaver).LeaveRoom();
        room.Settle();
        EXPECT_EQ(star(0), next);
    }
}

TEST(MatchRounds, CountOnlyTheirOwnKillsAlsoWhileAPlayerLoads) {
    MapRoom room("Flatgrass", 2);
    const auto star = [&] {
        auto as = room.As(0);
        const auto panel = MatchScorePanel::Instance();
        return panel->leader->ActiveSelf() ? panel->ScoreText->GetText() : "nobody";
    };
    {
        auto as = room.As(1);
        bl_Extensions::PostKill(Realtime().Me(), 3);
    }
    room.Settle();
    const std::string best = star();
    EXPECT_NE(best, "nobody");
    room.LeaveAndReturn(1);
    EXPECT_EQ(star(), best) << "he is back with his kills";

    const int newcomer = room.AddPlayer();
    {
        auto as = room.As(newcomer);
        PlayOnline();
        Realtime().Me().Set(Keys::KillsKey, 30);  // of another room
    }
    room.Join();
    room.Settle();
    EXPECT_EQ(star(), best);
}

static std::string Story(MatchRoom& room, int seenBy) {
    auto as = room.As(seenBy);
    std::string lines;
    for (const auto* line : FindComponents<bl_KillFeedUIBinding>())
        for (const auto* text : line->GetComponentsInChildren<Text>()) lines += text->GetText() + "|";
    return lines;
}

TEST(MatchStory, SaysWhoHasBurned) {
    MatchRoom room(2);
    room.RunSeconds(3);  // until the players can be hurt
    {
        auto as = room.As(0);
        const Pose ground{room.Own(0).transform.Position(), Quaternion::LookRotation(Vector3::Up)};
        Instantiate(*Resources().Load<GameObject>("Prefabs/World/FireField"), nullptr, &ground).SetActive(true);
    }
    room.RunSeconds(5);
    EXPECT_NE(Story(room, 1).find("Has burned to death"), std::string::npos) << Story(room, 1);
}

TEST(MatchStory, NamesTrainsAndGunsOfVehicles) {
    MatchRoom room(3);
    room.RunSeconds(3);  // until the players can be hurt
    {
        auto as = room.As(1);
        Transform& train = GameObject::Create("Train").GetTransform();
        room.Own(1).TakeHit({.amount = 1000,
                             .cause = DamageCause::Vehicle,
                             .from = "Train",
                             .by = train,
                             .countedBy = Hit::Device::Victim});
    }
    {
        auto as = room.As(0);
        room.Seen(2, 0).TakeHit({.amount = 1000,
                                 .gun = GunId::OfVehicle,
                                 .cause = DamageCause::Player,
                                 .from = Realtime().Me().Nickname(),
                                 .by = room.Own(0)});
    }
    room.Settle();
    const std::string story = Story(room, 0);
    EXPECT_NE(story.find("killed by Train"), std::string::npos) << story;
    EXPECT_NE(story.find("|Vehicle|"), std::string::npos) << story;
}

TEST(MatchStory, IsToldToAllByThoseWhoDidIt) {
    MatchRoom room(4);
    const char* names[] = {"Ann", "Bob", "<b>Eve", "Dan"};
    for (int player : {0, 1, 2, 3}) {
        auto as = room.As(player);
        Realtime().Me().SetNickname(names[player]);
    }
    room.RunSeconds(3);
    const auto story = [&](int seenBy) { return Story(room, seenBy); };
    {
        auto as = room.As(2);
        DamageData hit;
        hit.Damage = 500;
        hit.From = names[2];
        hit.ActorViewID = room.Own(2).ViewId();
        room.Seen(1, 2).Health->DoDamage(hit, nullptr);
    }
    room.Settle();
    {
        auto as = room.As(0);
        room.Own(0).Health->DoFallDamage(500);
    }
    room.Settle();
    for (int player : {2, 3}) {  // the dead see another screen
        const std::string told = story(player);
        EXPECT_NE(told.find("Bob"), std::string::npos) << told;
        EXPECT_NE(told.find(AsTyped(names[2])), std::string::npos) << told;
        EXPECT_NE(told.find("Death by Fall"), std::string::npos) << told;
    }
    const std::string before = story(3);
    for (const ValueTable& lie : {ValueTable{{"type", 0}, {"killed", PlayerNumber{3}}},
                                  ValueTable{{"type", 0}, {"killed", "Ann"}, {"killer", "Bob"}},
                                  ValueTable{{"type", 2}, {"message", "The host is a cheat"}},
                                  ValueTable{{"type", 1}, {"message", std::string(500, 'x')}}}) {
        auto as = room.As(2);
        bl_RealtimeNetwork::SendDataOverNetwork(Keys::KillFeedEvent, lie);
    }
    room.Settle();
    EXPECT_EQ(story(3), before);

    const auto nameOf = [](char letter) { return std::string(24, letter); };
    auto as = room.As(3);
    bl_KillFeedUI& list = *bl_KillFeedUI::Instance();
    list.SetKillFeed({.Killer = nameOf('W'), .Killed = nameOf('M'), .Message = "Rifle", .HeadShot = true, .GunID = 0});
    const auto& line = *list.GetComponentsInChildren<bl_KillFeedUIBinding>().front();
    const Rect strip = line.GetComponent<CanvasRect>()->LocalRect();
    for (const Ref<Text>& name : {line.KillerText, line.KilledText}) {
        const float middle = name->GetRect().transform.LocalPosition().x;
        const float half = name->PreferredSize(0).x / 2;
        EXPECT_GT(middle - half, strip.x) << "long names stay on their strip";
        EXPECT_LT(middle + half, strip.x + strip.width);
    }
}

TEST(MatchStory, GrowsByOneLineAFrameHoweverManyKillsAreReported) {
    MatchRoom room(2);
    room.RunSeconds(1);
    const auto lines = [&] {
        auto as = room.As(1);
        return FindComponents<bl_KillFeedUIBinding>().size();
    };
    const size_t before = lines();
    {
        auto as = room.As(0);
        for (int i = 0; i < 500; ++i)
            bl_KillFeed::Instance()->SendKillMessageEvent(*Realtime().CurrentRoom()->Find(2), 0, "", false);
    }
    for (int frame = 0; frame < 60 && lines() == before; ++frame) room.Step();
    EXPECT_EQ(lines(), before + 1);
    room.RunSeconds(1);
    EXPECT_EQ(lines(), 6u);
}

// --- Two teams ---

class TeamRoom : public MatchRoom {
public:
    explicit TeamRoom(int players) : MatchRoom(players, RoomWith({{"GameMode", "Shooter5x5"}})) {}

    bool Choose(int player, TeamType team) {
        {
            auto as = As(player);
            TeamSelector::Instance()->SetTeam(team);
        }
        RunSeconds(1);
        auto as = As(player);
        return NetPlayer::Instance() && !TeamSelector::Instance()->IsOpen();
    }
    template <class F> auto Ask(int player, F question) {
        auto as = As(player);
        return question();
    }
};

TEST(TeamRounds, TheHostChoosesFirstWhoeverHeIs) {
    TeamRoom room(3);
    for (int player : {0, 1, 2})
        EXPECT_TRUE(room.Ask(player, [] { return TeamSelector::Instance()->IsOpen() && !NetPlayer::Instance(); }));
    EXPECT_FALSE(room.Choose(1, deltas));
    room.RunSeconds(18);  // nobody is sent home while he waits for the host
    {
        auto as = room.As(0);
        Realtime().LeaveRoom();
    }
    room.Settle();
    EXPECT_TRUE(room.Choose(1, deltas));
    EXPECT_TRUE(room.Choose(2, alphas));
    EXPECT_EQ(room.Seen(2, 1).Team, alphas);
    EXPECT_EQ(room.Seen(1, 2).Team, deltas);
    const int late = room.ComeLate();
    EXPECT_TRUE(room.Ask(late, [] { return TeamSelector::Instance()->IsOpen(); }));
    EXPECT_TRUE(room.Choose(late, deltas));
}

TEST(TeamRounds, EndWithAWinnerAndBeginAnewWithEverybody) {
    TeamRoom room(3);
    for (int player : {0, 1, 2}) ASSERT_TRUE(room.Choose(player, player == 1 ? deltas : alphas));
    {
        auto as = room.As(1);
        bl_Extensions::PostKill(Realtime().Me(), 2);
    }
    room.RunSeconds(1.5);
    {
        auto as = room.As(0);
        TeamBattle::Instance()->EndRound();
    }
    room.RunSeconds(1);
    const int late = room.ComeLate();
    for (int player : {0, 1, 2, late}) {
        auto as = room.As(player);
        const auto board = Leaderboard::Instance();
        EXPECT_TRUE(board->IsFinished()) << player;
        board->Hide();
        EXPECT_TRUE(board->IsFinished()) << "only a new round closes it";
        const char* titles[] = {"Your team is lose!", "Your team is win!", "Your team is lose!", "Game is ended"};
        EXPECT_EQ(board->_teamFinishTitle->GetText(), titles[player]);
        EXPECT_EQ(board->_teamRestartButton->Interactable(), player == 0);
    }
    {
        auto as = room.As(0);
        Leaderboard::Instance()->TeamRestart();
    }
    room.RunSeconds(25);  // the host doesn't choose a team, and only he is sent home for it
    EXPECT_FALSE(room.Client(0).InRoom());
    EXPECT_EQ(room.Ask(0, [] { return NetCore::Instance()->LastConnectionError; }),
              "You did not choose a team in time.");
    {
        auto as = room.As(1);
        EXPECT_TRUE(Leaderboard::Instance()->IsFinished());
        ASSERT_TRUE(Leaderboard::Instance()->_teamRestartButton->Interactable()) << "the next host";
        Leaderboard::Instance()->TeamRestart();
    }
    room.Settle();
    EXPECT_FALSE(room.Seen(1, 2).gameObject.ActiveSelf()) << "he chooses, and nobody can shoot him";
    ASSERT_TRUE(room.Choose(1, alphas));
    for (int player : {2, late}) {
        auto as = room.As(player);
        EXPECT_EQ(bl_Extensions::GetKills(Realtime().Me()), 0);
        ASSERT_TRUE(Leaderboard::Instance()->_teamRestartButton->Interactable());
        Leaderboard::Instance()->TeamRestart();
        EXPECT_TRUE(TeamSelector::Instance()->IsOpen());
    }
    for (int player : {2, late}) EXPECT_TRUE(room.Choose(player, deltas));
    for (int player : {1, 2, late}) {
        auto as = room.As(player);
        EXPECT_FALSE(Leaderboard::Instance()->Opened());
        EXPECT_EQ(FindComponents<NetPlayer>().size(), 3u) << player;
        EXPECT_FALSE(TeamBattle::Instance()->IsRoundEnded);
    }
}

TEST(TeamRounds, LeadNobodyAwayWhoStillJumpsWithAGamepad) {
    TeamRoom room(2);
    int pads[2];
    for (int player : {0, 1})
        room.Ask(player, [&] {
            Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
            pads[player] = Input().PlugIn("Gamepad", "Pad");
        });
    const auto jump = [&](std::vector<int> players, int times) {
        for (int i = 0; i < 2 * times; ++i) {
            for (int player : players)
                room.Ask(player, [&] {
                    i % 2 == 0 ? Input().Press(Key::PadA, pads[player]) : Input().Release(Key::PadA, pads[player]);
                });
            room.RunSeconds(0.2);
        }
    };
    const auto plays = [&](int player) {
        return room.Ask(player, [] { return NetPlayer::Instance() && !TeamSelector::Instance()->IsOpen(); });
    };
    jump({1}, 5);
    EXPECT_TRUE(room.Client(1).InRoom()) << "the host chooses first";
    jump({0, 1}, 8);
    ASSERT_TRUE(plays(0) && plays(1));
    room.Ask(0, [] { TeamBattle::Instance()->EndRound(); });
    jump({0, 1}, 2);
    for (int player : {0, 1})
        EXPECT_TRUE(room.Ask(player, [] { return Leaderboard::Instance()->IsFinished(); })) << "he sees who has won";
    jump({1}, 5);
    EXPECT_TRUE(room.Client(1).InRoom()) << "the host goes on first";
    jump({0, 1}, 15);
    EXPECT_TRUE(plays(0) && plays(1)) << "the next round";
}

// When the round ends, one player is dead, one is shopping, one drives, and one has the catalogue open and dies behind
// the results. The host leaves, and a new player joins.
TEST(TeamRounds, EndForWhoeverIsDeadBusyLateOrLeavingAndTheNextBeginsForAll) {
    TeamRoom room(5);
    constexpr int host = 0, dead = 1, buyer = 2, driver = 3, unlucky = 4;
    for (int player : {host, dead, buyer, driver, unlucky})
        ASSERT_TRUE(room.Choose(player, player % 2 == 1 ? deltas : alphas));
    const auto die = [&](int player) {
        auto as = room.As(player);
        room.Own(player).Health->DoFallDamage(500);
    };
    room.Ask(driver, [&] {
        const auto shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
            GameObjectType::WhiteCar, {-18, 0.3f, -18}, {}, false, false, "");
        room.RunSeconds(2);
        ViewController::Instance()->ActivateCar(*shell->GetComponentInChildren<IVehicle>(true));
    });
    room.RunSeconds(4);  // until the players can be hurt
    die(dead);
    room.Ask(buyer, [] {
        bl_Extensions::PostKill(Realtime().Me(), 2);
        GameObject::Find("ShopButton")->GetComponent<Button>()->OnClick();
    });
    room.Ask(unlucky, [] { FindComponent<MainKelvaryPanel>(true)->Show(); });
    room.RunSeconds(1.5);
    ASSERT_TRUE(room.Ask(driver, [] { return ViewController::Instance()->IsLocalVehicleViewActive(); }));
    ASSERT_TRUE(room.Ask(dead, [] { return GameObject::Find("DeathScreen"); }));

    room.Ask(host, [] { TeamBattle::Instance()->EndRound(); });
    room.RunSeconds(0.2);
    EXPECT_FALSE(room.Own(driver).gameObject.ActiveSelf()) << "nobody sees him beside his car";
    const int late = room.ComeLate();
    room.Client(host).LeaveRoom();
    room.RunSeconds(0.5);
    die(unlucky);
    room.RunSeconds(1);
    const std::pair<int, const char*> results[] = {{dead, "Your team is lose!"},
                                                   {buyer, "Your team is win!"},
                                                   {driver, "Your team is lose!"},
                                                   {unlucky, "Your team is win!"},
                                                   {late, "Game is ended"}};
    for (const auto& [player, result] : results) {
        SCOPED_TRACE(player);
        auto as = room.As(player);
        EXPECT_EQ(Leaderboard::Instance()->_teamFinishTitle->GetText(), result);
        const auto colorOf = [](const auto& team) { return team.Header->color; };
        const auto board = Leaderboard::Instance();
        EXPECT_GT(colorOf(board->_teamsAlphaRoot).b, colorOf(board->_teamsDeltaRoot).b) << "Alpha is blue for all";
        EXPECT_TRUE(FindComponents<WindowOverGame>().empty());
        EXPECT_FALSE(GameObject::Find("DeathScreen"));
        EXPECT_FALSE(TeamSelector::Instance()->IsOpen());
    }

    // The next host takes long to choose. The players who wait for him have their full time afterwards.
    room.PassSeconds(15);
    room.Ask(dead, [] { Leaderboard::Instance()->TeamRestart(); });
    room.Settle();
    ASSERT_TRUE(room.Choose(dead, deltas));
    for (int player : {buyer, driver, unlucky, late})
        EXPECT_TRUE(room.Ask(
            dead, [&] { return !NetPlayer::Of(player + 1) || !room.Seen(player, dead).gameObject.ActiveSelf(); }))
            << player << " stands there for others to shoot at";
    room.PassSeconds(17);
    for (int player : {buyer, driver, unlucky, late}) {
        ASSERT_TRUE(room.Ask(player, [] { return Realtime().InRoom(); })) << player;
        room.Ask(player, [] { Leaderboard::Instance()->TeamRestart(); });
    }
    for (int player : {buyer, driver, unlucky, late})
        EXPECT_TRUE(room.Choose(player, player == late ? deltas : alphas));
    const auto seen = [] {
        std::string all;
        for (const auto& [team, rows] : Leaderboard::GetLeaderboardInfos())
            for (const auto& row : rows)
                all += std::string(NameOf(team)) + " " + row.Nickname + " " + std::to_string(row.Kills) + ", ";
        return all + std::to_string(FindComponents<NetPlayer>().size());
    };
    room.Settle();
    for (int player : {dead, buyer, driver, unlucky, late}) {
        EXPECT_EQ(room.Ask(player, seen), room.Ask(dead, seen)) << player;
        EXPECT_FALSE(room.Ask(player, [] { return ViewController::Instance()->IsLocalVehicleViewActive(); }));
        EXPECT_TRUE(room.Ask(player, [] { return FindTapPoint("JumpButton").has_value(); })) << player;
    }
    EXPECT_TRUE(room.Ask(late, seen).ends_with(", 5"));
}

TEST(TeamRounds, GoOnWhenSomebodyWhoStillReadsTheBoardBecomesHost) {
    TeamRoom room(3);
    for (int player : {0, 1, 2}) ASSERT_TRUE(room.Choose(player, alphas));
    room.Ask(0, [] { TeamBattle::Instance()->EndRound(); });
    room.RunSeconds(1);
    room.Ask(0, [] { Leaderboard::Instance()->TeamRestart(); });
    room.Settle();
    ASSERT_TRUE(room.Choose(0, alphas));
    room.Ask(2, [] { Leaderboard::Instance()->TeamRestart(); });
    ASSERT_TRUE(room.Choose(2, deltas));
    room.Ask(2, [] { bl_Extensions::PostKill(Realtime().Me(), 1); });
    room.RunSeconds(5);
    room.Client(0).LeaveRoom();
    room.RunSeconds(1);
    room.Ask(1, [] { Leaderboard::Instance()->TeamRestart(); });
    ASSERT_TRUE(room.Choose(1, alphas));
    EXPECT_EQ(room.Ask(2, [] { return bl_Extensions::GetKills(Realtime().Me()); }), 1);
    EXPECT_FALSE(room.Ask(2, [] { return Leaderboard::Instance()->Opened() || TeamSelector::Instance()->IsOpen(); }));
    EXPECT_LT(room.Ask(2, [] { return TeamKills::Instance()->TimeLeft(); }), 235);
}

TEST(TeamRounds, EndForAllWhenTheHostDoesNothing) {
    TeamRoom room(3);
    for (int player : {0, 1, 2}) ASSERT_TRUE(room.Choose(player, alphas));
    room.Ask(0, [] { TeamBattle::Instance()->EndRound(); });
    room.PassSeconds(19);
    for (int player : {0, 1, 2}) EXPECT_TRUE(room.Client(player).InRoom()) << player;
    room.PassSeconds(3);
    for (int player : {0, 1, 2}) {
        EXPECT_FALSE(room.Client(player).InRoom()) << player;
        EXPECT_EQ(room.Ask(player, [] { return NetCore::Instance()->LastConnectionError; }),
                  "The time to go on to the next round is over.");
    }
}

// --- Votes ---

class Voters : public MatchRoom {
public:
    using MatchRoom::MatchRoom;

    void Say(int player, ValueTable data) {
        {
            auto as = As(player);
            bl_RealtimeNetwork::SendDataOverNetwork(Keys::VoteEvent, data);
        }
        Settle();
    }
    void Ask(int player, int about) {
        {
            auto as = As(player);
            bl_KickVotation::Instance()->RequestKick(Realtime().CurrentRoom()->Find(about + 1));
        }
        Settle();
    }
    void Vote(int player, bool yes) {
        {
            auto as = As(player);
            bl_KickVotation::Instance()->Vote(yes);
        }
        Settle();
    }
    bl_KickVotation& On(int player) {
        auto as = As(player);
        return *bl_KickVotation::Instance();
    }
};

TEST(KickVote, ItsMenuClosesWithTheLeaderboardWhenThePlayerDies) {
    MatchRoom room(2);
    room.RunSeconds(3);  // until the player can be hurt
    auto as = room.As(0);
    Leaderboard::Instance()->Show();
    bl_ScoreboardPopUpMenu::Instance()->OnPlayerClicked(Realtime().CurrentRoom()->Find(2), {});
    EXPECT_TRUE(GameObject::Find("KickVoteButton"));
    bl_GameManager::Instance()->Suicide(false);
    room.RunSeconds(1);
    EXPECT_FALSE(Leaderboard::Instance()->Opened());
    EXPECT_FALSE(GameObject::Find("KickVoteButton"));
}

TEST(KickVote, RemovesOneOfFourAlsoWhenTheHostLeavesInTheMiddle) {
    Voters room(4);
    room.Ask(1, 3);
    room.Vote(1, true);
    room.Vote(3, false);  // ignored, as the vote is about this player
    for (int player : {0, 1, 2, 3}) {
        EXPECT_TRUE(room.On(player).IsOpen);
        EXPECT_EQ(room.On(player).YesCount, 1);
        EXPECT_EQ(room.On(player).NoCount, 0);
    }
    {
        auto as = room.As(0);
        Realtime().LeaveRoom();
    }
    room.Settle();
    EXPECT_TRUE(room.Client(3).InRoom()) << "one yes of three is not enough";
    room.Vote(2, true);
    room.RunSeconds(3);
    EXPECT_FALSE(room.Client(3).InRoom());
    EXPECT_EQ(room.Client(1).CurrentRoom()->PlayerCount(), 2);
    EXPECT_FALSE(room.On(2).IsOpen);
}

// Here all players have one network address, and after the vote no more of them may be in the room than stayed there.
TEST(KickVote, KeepsOutWhoLeavesBeforeItsEndAndWhoHasOpenedTheRoom) {
    for (const int target : {3, 0}) {
        Voters room(4);
        const int others[] = {1, 2, target == 0 ? 3 : 0};
        room.Ask(1, target);
        if (target == 3) {
            room.Client(target).LeaveRoom();
            room.Settle();
        }
        for (const int player : others) {
            EXPECT_TRUE(room.On(player).IsOpen) << "it goes on";
            room.Vote(player, player != 1);
        }
        room.RunSeconds(3);
        for (const int player : others) {
            auto as = room.As(player);
            EXPECT_FALSE(room.On(player).IsOpen);
            EXPECT_NE(bl_KickVotationUI::Instance()->VotingText->GetText().find("HAS BEEN KICKED"), std::string::npos);
        }
        ASSERT_TRUE(room.RunUntil([&] { return room.Client(target).IsOnMaster(); }));
        auto as = room.As(target);
        Realtime().JoinRoom("room");
        room.RunSeconds(2);
        EXPECT_FALSE(Realtime().InRoom()) << target;
        EXPECT_TRUE(Realtime().IsOnMaster());
    }
}

TEST(KickVote, IsNotBelievedOfTheHostAloneWhenItIsAboutWhoHasOpenedTheRoom) {
    Voters room(3);
    room.Client(0).LeaveRoom();
    room.Settle();
    {
        auto as = room.As(1);
        ASSERT_TRUE(Realtime().CurrentRoom()->VoteOut(1));
    }
    ASSERT_TRUE(room.RunUntil([&] { return room.Client(0).IsOnMaster(); }));
    auto as = room.As(0);
    Realtime().JoinRoom("room");
    EXPECT_TRUE(room.RunUntil([] { return Realtime().InRoom(); }, 2));
}

// A player who comes back during the vote is also removed while his map is still loading.
TEST(KickVote, TellsWhoComesBackBeforeItsEndWhyHeMustLeave) {
    for (const bool isLoading : {false, true}) {
        Voters room(4);
        room.Ask(1, 3);
        room.Client(3).LeaveRoom();
        const int again = room.ComeLate();
        {
            auto as = room.As(again);
            Realtime().SetQueuePaused(isLoading);
        }
        for (const int player : {0, 1, 2}) room.Vote(player, true);
        room.RunSeconds(3);
        auto as = room.As(again);
        EXPECT_FALSE(Realtime().InRoom());
        EXPECT_EQ(NetCore::Instance()->LastConnectionError,
                  "The other players have voted out somebody from your network.");
    }
}

// A gang of three asks for votes in turn, each as soon as the last vote is over. Another player is a little slower.
TEST(KickVote, IsNotKeptForeverByAGang) {
    Voters room(5);
    constexpr int victim = 0, slower = 4;
    int quiet = 0;  // seconds
    bool hasAsked = false;
    for (int turn = 0; turn < 200 && !hasAsked; ++turn) {
        for (const int gang : {1, 2, 3})
            if (!room.On(victim).IsOpen) room.Say(gang, {{"type", 0}, {"player", PlayerNumber{victim + 1}}});
        quiet = room.On(victim).IsOpen ? 0 : quiet + 1;
        if (quiet > 2) {
            room.Ask(slower, 1);
            hasAsked = room.On(victim).IsOpen;
        }
        room.PassSeconds(1);
    }
    EXPECT_TRUE(hasAsked);
}

// One person has joined four times from the same address, and wants to vote the host out.
TEST(KickVote, HearsOneVoiceFromEachAddress) {
    Voters room(2);
    std::deque<BareClient> gang;
    int visits = 0;
    const auto come = [&](BareClient& one) {
        one.Connect(room.Server().Port());
        ASSERT_TRUE(one.Login("visit " + std::to_string(++visits)));
        ASSERT_GT(one.Enter(one.Join("room")), 0);
    };
    for (int i = 0; i < 4; ++i) come(gang.emplace_back([&] { room.Step(); }, "127.0.0.2"));
    const auto say = [&](BareClient& by, const Value& data) {
        auto event = Start(protocol::ToRoom::Event);
        event.Byte(protocol::ToAll);
        event.Byte(Keys::VoteEvent);
        event.Write(data);
        by.Say(event);
        room.Settle();
    };
    const auto ask = [&](BareClient& by, int about) {
        say(by, ValueTable{{"type", 0}, {"player", PlayerNumber{about}}});
    };
    ask(gang[0], 1);
    EXPECT_TRUE(room.On(0).IsOpen);
    for (BareClient& each : gang) say(each, ValueTable{{"type", 1}, {"vote", true}});
    EXPECT_EQ(room.On(0).YesCount, 1);
    room.Vote(1, false);
    EXPECT_FALSE(room.On(0).IsOpen);
    EXPECT_TRUE(room.Client(0).InRoom());
    for (BareClient& each : gang) each.Disconnect();
    room.Settle();
    for (BareClient& each : gang) come(each);
    ask(gang[0], 1);
    EXPECT_FALSE(room.On(0).IsOpen) << "he has just asked";

    // The same person asks for votes about himself without end, and leaves each time.
    room.PassSeconds(70);
    ask(gang[0], 10);
    EXPECT_TRUE(room.On(0).IsOpen);
    gang[3].Disconnect();
    room.PassSeconds(31);
    ask(gang[1], 9);
    EXPECT_FALSE(room.On(0).IsOpen);
    room.Ask(1, 6);
    for (const int player : {0, 1}) room.Vote(player, true);
    room.RunSeconds(3);
    Room& hall = *room.Client(0).CurrentRoom();
    EXPECT_EQ(hall.Find(7), nullptr);
    {
        auto as = room.As(0);  // the host looks at another window, and another player becomes host
        hall.SetHost(*hall.Find(8));
    }
    room.Settle();
    room.Ask(1, 7);
    EXPECT_TRUE(room.On(0).IsOpen) << "who has opened the room and his brother still have a voice each";
}

TEST(KickVote, IsNotSteeredByLiars) {
    Voters room(4);
    const Value target = PlayerNumber{4};
    room.Say(1, {{"type", 2}, {"kick", true}});
    room.Say(1, {{"type", "x"}, {"player", target}});
    room.Say(1, {{"type", 0}, {"player", 4}});
    EXPECT_FALSE(room.On(0).IsOpen);
    room.Ask(1, 3);
    for (int i = 0; i < 5; ++i) room.Say(1, {{"type", 1}, {"vote", true}});
    room.Say(3, {{"type", 1}, {"vote", false}});
    room.Say(2, {{"type", 1}, {"vote", 1}});
    room.Say(2, {{"type", 2}, {"kick", true}});
    for (int player : {0, 1, 2, 3}) {
        EXPECT_TRUE(room.On(player).IsOpen) << player;
        EXPECT_EQ(room.On(player).YesCount, 1) << player;
        EXPECT_EQ(room.On(player).NoCount, 0) << player;
    }
    room.Vote(0, false);
    room.Vote(2, false);
    EXPECT_FALSE(room.On(3).IsOpen) << "all have answered";
    EXPECT_TRUE(room.Client(3).InRoom());
    {
        auto as = room.As(3);
        EXPECT_NE(bl_KickVotationUI::Instance()->VotingText->GetText().find("HAS NOT BEEN KICKED"), std::string::npos);
    }
    room.Ask(1, 3);
    room.Say(1, {{"type", 0}, {"player", target}});
    EXPECT_FALSE(room.On(0).IsOpen) << "he has just asked";
    room.Ask(0, 1);
    EXPECT_TRUE(room.On(2).IsOpen);
    room.RunSeconds(31);
    EXPECT_FALSE(room.On(2).IsOpen) << "nobody answers";
    room.RunSeconds(30);
    room.Ask(1, 3);
    EXPECT_TRUE(room.On(2).IsOpen);
}

// --- Flags ---

class FlagRoom : public MatchRoom {
public:
    FlagRoom() : MatchRoom(4, RoomWith({{"rGm", "CTF"}, {"rG", 3}, {"rGpr", "Rounds"}})) {
        for (int player = 0; player < 4; ++player) {
            PlaceFlags(player);
            auto as = As(player);
            bl_GameManager::Instance()->SpawnPlayer(player % 2 == 0 ? Team::Team1 : Team::Team2);
        }
        RunSeconds(2);
    }
    // Puts the flags far from all players.
    void PlaceFlags(int player) {
        for (const Team team : {Team::Team1, Team::Team2}) {
            auto& flag = Flag(player, team);
            flag.home.position = {0, 0, team == Team::Team1 ? -20.0f : 20.0f};
            if (flag.IsHome()) flag.SetFlagToOrigin();
        }
    }
    bl_FlagPoint& Flag(int seenBy, Team team) {
        auto as = As(seenBy);
        return *bl_CaptureOfFlag::Instance()->GetFlag(team);
    }
    void Go(int player, Vector3 place) {
        {
            auto as = As(player);
            NetPlayer::Instance()->MoveTo(place);
        }
        RunSeconds(1);
    }
    void ExpectAll(Team team, bl_FlagPoint::FlagState state, std::initializer_list<int> players) {
        for (int player : players) EXPECT_EQ(Flag(player, team).State(), state) << "as " << player << " sees it";
    }
};

TEST(Flags, AreTakenDroppedReturnedAndCapturedForAllAlike) {
    using enum bl_FlagPoint::FlagState;
    FlagRoom room;
    const Vector3 home1 = room.Flag(0, Team::Team1).transform.Position(),
                  home2 = room.Flag(0, Team::Team2).transform.Position();
    ASSERT_GT(Vector3::Distance(home1, home2), 10);
    room.Go(2, home1);
    room.ExpectAll(Team::Team1, InHome, {0, 1, 2, 3});
    room.Go(0, home2);
    room.ExpectAll(Team::Team2, PickUp, {0, 1, 2, 3});
    room.Go(0, {5, 0.1f, 8});
    EXPECT_LT(Vector3::Distance(room.Flag(3, Team::Team2).transform.Position(), {5, 0.1f, 8}), 2);
    {
        auto as = room.As(0);
        Realtime().LeaveRoom();  // the carrier, who is the host too
    }
    room.RunSeconds(1);
    room.ExpectAll(Team::Team2, Dropped, {1, 2, 3});
    const int late = room.ComeLate();
    room.PlaceFlags(late);
    room.ExpectAll(Team::Team2, Dropped, {late});
    EXPECT_LT(Vector3::Distance(room.Flag(late, Team::Team2).transform.Position(), {5, 0.1f, 8}), 2);
    room.Go(3, {5, 0.1f, 8});  // touches the flag of his own team
    room.ExpectAll(Team::Team2, InHome, {1, 2, 3, late});
    for (int captures = 1; captures <= 3; ++captures) {
        room.Go(2, home2);
        room.ExpectAll(Team::Team2, PickUp, {1, 2, 3, late});
        room.Go(2, home1);
        room.ExpectAll(Team::Team2, InHome, {1, 2, 3, late});
        EXPECT_EQ(bl_Extensions::GetRoomScore(*room.Client(1).CurrentRoom(), Team::Team1), captures);
    }
    for (int player : {1, 2, 3}) {
        auto as = room.As(player);
        EXPECT_TRUE(bl_MatchTimeManager::Instance()->IsTimeUp());
        EXPECT_EQ(bl_GameManager::Instance()->GameModeLogic->isLocalPlayerWinner(), player == 2);
    }
}

TEST(Flags, IgnoreLiars) {
    using enum bl_FlagPoint::FlagState;
    FlagRoom room;
    const auto say = [&](ValueTable data) {
        {
            auto as = room.As(1);
            bl_RealtimeNetwork::SendDataOverNetwork(Keys::CaptureOfFlagMode, data);
        }
        room.Settle();
        room.ExpectAll(Team::Team1, InHome, {0, 2, 3});
        room.ExpectAll(Team::Team2, InHome, {0, 2, 3});
        EXPECT_EQ(bl_Extensions::GetRoomScore(*room.Client(0).CurrentRoom(), Team::Team2), 0);
    };
    // Takes the flag in a friend's name.
    say({{"cmd", 0}, {"team", Team::Team1}, {"state", 1}, {"viewID", room.Own(3).ViewId()}});
    say({{"cmd", 0}, {"team", Team::Team1}, {"state", 2}});
    say({{"cmd", 1}, {"team", Team::Team1}, {"pos", Vector3(1, 2, 3)}});
    say({{"cmd", 3}, {"f1s", 1}, {"f1ca", room.Own(1).ViewId()}, {"f2s", 3}});
    say({{"cmd", 77}, {"team", 9}});
}

}  // namespace
}  // namespace game
