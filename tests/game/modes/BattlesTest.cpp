#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/SpawnActor.h"
#include "actors/kinds/ShooterActor.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/ShownName.h"
#include "engine/input/Input.h"
#include "engine/nav/NavMesh.h"
#include "engine/render/Camera.h"
#include "engine/render/Painter.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasBrush.h"
#include "engine/ui/Text.h"
#include "game/online/MapRoom.h"
#include "game/online/MatchRoom.h"
#include "modes/arena/KillOrDieController.h"
#include "modes/arena/KillOrDieUI.h"
#include "modes/arena/TeamBattle.h"
#include "modes/arena/TeamKills.h"
#include "online/lobby/Leaderboard.h"
#include "online/lobby/TeamSelector.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "online/session/ShotsOfPlayers.h"
#include "online/session/bl_ExplosionBase.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_HitBox.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "online/session/bl_ObjectPooling.h"
#include "online/session/chat/Chat.h"
#include "player/GamePlayStatsTracker.h"
#include "player/GravyButton.h"
#include "player/MainUIManager.h"

namespace game {
namespace {

using namespace TarnwickOnline;
using game::CombatActorBase;

// Players of a room with a mode of its own, on ground where actors find their way.
class BattleRoom : public MatchRoom {
public:
    BattleRoom(int players, const char* mode, bool withBots = true)
        : MatchRoom(players, {.name = "room", .properties = {{"GameMode", mode}, {"WithBots", withBots}}}) {
        for (int player = 0; player < players; ++player) LearnWays(player);
    }
    int ComeLate() {
        const int player = MatchRoom::ComeLate();
        LearnWays(player);
        RunSeconds(1);
        return player;
    }
    void Leave(int player) {
        {
            auto as = As(player);
            Realtime().LeaveRoom();
        }
        RunSeconds(3);
    }
    // Comes back on the same device, by way of the menu.
    void ComeBack(int player) {
        {
            auto as = As(player);
            GetScenes().LoadNow("MainMenu");
        }
        Furnish(player);
        HoldMessages(player, true);
        Join();
        Enter(player);
        HoldMessages(player, false);
        LearnWays(player);
        RunSeconds(2);
    }
    template <class F> auto On(int player, F question) {
        auto as = As(player);
        return question();
    }

private:
    void LearnWays(int player) {
        auto as = As(player);
        Navigation().BuildNow();
    }
};

// --- Teams ---

constexpr auto alphaTeam = TeamType::Alpha, deltaTeam = TeamType::Delta;

void Choose(BattleRoom& room, int player, TeamType team) {
    room.On(player, [&] { TeamSelector::Instance()->SetTeam(team); });
    room.RunSeconds(2);
}

// The bots of both teams, as this player sees them.
std::string BotsOf(BattleRoom& room, int player) {
    return room.On(player, [] {
        int alpha = 0, delta = 0, others = 0;
        for (const auto* bot : FindComponents<CombatActorBase>())
            ++(bot->Team == alphaTeam ? alpha : bot->Team == deltaTeam ? delta : others);
        return std::to_string(alpha) + " " + std::to_string(delta) + (others > 0 ? " and strays" : "");
    });
}

double TimeLeft(BattleRoom& room, int player) {
    return room.On(player, [] { return TeamKills::Instance()->TimeLeft(); });
}

TEST(TeamBattle, BotsFillTheTeamsWhoeverComesOrLeaves) {
    BattleRoom room(3, "Shooter5x5");
    // An actor that a guest has placed before is no bot of a team.
    const int placed = room.On(2, [] {
        return GameObjectManager::Instance()
            ->SpawnNewObjectInRealtimeNetwork(GameObjectType::Combine, {9, 0, 9}, {}, false, false, "")
            ->View()
            .Id();
    });
    room.RunSeconds(2);
    EXPECT_EQ(BotsOf(room, 0), "0 0 and strays");
    Choose(room, 0, alphaTeam);
    EXPECT_EQ(BotsOf(room, 1), "2 3 and strays");
    room.On(0, [&] { Realtime().DestroyForAll(Realtime().FindView(placed)->gameObject); });
    room.RunSeconds(1);
    for (int player : {0, 1}) EXPECT_EQ(BotsOf(room, player), "2 3") << player;
    Choose(room, 1, deltaTeam);
    Choose(room, 2, deltaTeam);
    EXPECT_EQ(BotsOf(room, 1), "2 1");
    const double left = TimeLeft(room, 1);
    EXPECT_NEAR(left, 234, 2);
    room.Leave(0);
    for (int player : {1, 2}) EXPECT_EQ(BotsOf(room, player), "3 1") << player;
    EXPECT_TRUE(room.On(1, [] {
        return std::ranges::all_of(FindComponents<CombatActorBase>(),
                                   [](const auto* bot) { return bot->IsMine() && (bot->isActive || bot->dead); });
    })) << "they fight on";
    Choose(room, 1, alphaTeam);
    const int late = room.ComeLate();
    EXPECT_EQ(BotsOf(room, late), "3 1");
    EXPECT_NEAR(TimeLeft(room, late), TimeLeft(room, 1), 0.1);
    EXPECT_LT(TimeLeft(room, late), left);
    room.On(1, [] {  // a dead player still counts for his team; bots may have killed him before this does
        if (NetPlayer* me = NetPlayer::Instance()) me->Health->DoFallDamage(500);
    });
    room.Leave(2);
    EXPECT_EQ(BotsOf(room, 1), "3 2");
}

// Lets the player place a character from the catalogue. Returns its view.
int Bring(BattleRoom& room, int player, GameObjectType type) {
    const int view = room.On(player, [&] {
        auto* shell =
            GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(type, {9, 0, 9}, {}, false, false, "");
        return shell->View().Id();
    });
    room.RunSeconds(2);
    return view;
}

TEST(TeamBattle, WhomAPlayerBringsJoinsNoTeamWhenTheHostLeaves) {
    BattleRoom room(2, "Shooter5x5");
    for (int player : {0, 1}) Choose(room, player, alphaTeam);
    for (int player : {0, 1}) Bring(room, player, GameObjectType::ZoochosisPig);
    EXPECT_EQ(BotsOf(room, 1), "1 3 and strays");
    room.Leave(0);
    EXPECT_EQ(BotsOf(room, 1), "2 3 and strays");
}

TEST(TeamBattle, GuestsLiftWhomTheyHaveBrought) {
    BattleRoom room(2, "Shooter5x5", false);
    for (int player : {0, 1}) Choose(room, player, alphaTeam);
    const int view = Bring(room, 1, GameObjectType::ZoochosisPig);
    const auto pig = [&] { return Realtime().FindView(view)->GetComponentInChildren<InteractableGravyObject>(true); };
    room.On(1, [&] {
        LocalPlayer::Instance()->MoveTo(pig()->transform.Position() + Vector3(0, 0.1f, -4));
        LocalPlayer::Instance()->Take(HandTool::GravityGun);
    });
    room.RunSeconds(1.2);
    room.On(1, [&] {
        const Vector3 middle = pig()->transform.Position() + Vector3::Up * 0.4f;
        LocalPlayer& me = *LocalPlayer::Instance();
        me.LookAlong(Quaternion::LookRotation(middle - me.Eyes()->transform.Position()));
        Pointer finger;
        FindComponent<GravyButton>(true)->OnPointerDown(finger);
    });
    room.RunSeconds(1);
    EXPECT_TRUE(room.On(1, [&] { return pig()->holded; }));
}

TEST(TeamBattle, NoTeamGetsPointsForGunmenWhomPlayersHaveBrought) {
    BattleRoom room(2, "Shooter5x5", false);
    for (int player : {0, 1}) Choose(room, player, alphaTeam);
    const int view = Bring(room, 0, GameObjectType::Combine);
    room.RunSeconds(2);  // until the players can be hurt
    room.On(0, [&] {
        auto* gunman = Realtime().FindView(view)->GetComponentInChildren<CombatActorBase>(true);
        room.Seen(1, 0).TakeHit({.amount = 1000, .scores = true, .by = *gunman});
    });
    room.RunSeconds(2);
    EXPECT_FALSE(room.On(1, [] { return LocalPlayer::Instance(); }));
    EXPECT_EQ(room.On(0, [] { return TeamBattle::Instance()->_deltaTeam.Kills; }), 0);
}

TEST(TeamBattle, EachPlayerReplacesABotThoughAllChooseAtOnce) {
    BattleRoom room(4, "Shooter5x5");
    Choose(room, 0, alphaTeam);
    room.On(0, [] { Realtime().SetQueuePaused(true); });  // the host will hear of all choices in one frame
    for (int player : {1, 2, 3}) room.On(player, [] { TeamSelector::Instance()->SetTeam(deltaTeam); });
    room.RunSeconds(0.5);
    room.On(0, [] { Realtime().SetQueuePaused(false); });
    room.RunSeconds(1);
    EXPECT_EQ(BotsOf(room, 1), "2 0");
}

// The bots of the battle hold their fire, so that only the test decides who is struck.
void HoldFire(BattleRoom& room, int host = 0) {
    room.On(host, [] {
        for (auto* bot : FindComponents<game::ShooterActor>()) bot->shootTimer = 1000;
    });
}

TEST(TeamBattle, TheNamesOverBotsTellThatTheyAreBots) {
    BattleRoom room(1, "Shooter5x5");
    Choose(room, 0, alphaTeam);
    HoldFire(room);
    const int late = room.ComeLate();
    for (int player : {0, late}) {
        auto as = room.As(player);
        Camera& camera = GameObject::Create("Camera").AddComponent<Camera>();
        const auto cornersOf = [&](bl_NamePlateDrawer& plate) {
            Painter painter;
            CanvasBrush brush(painter);
            plate.FindPlace(camera, 1);
            plate.DrawName(brush);
            size_t corners = 0;
            for (const auto& batch : painter.Batches()) corners += batch.vertices.size();
            return corners;
        };
        for (CombatActorBase* bot : FindComponents<CombatActorBase>()) {
            camera.transform.SetPosition(bot->transform.Position() + Vector3(0, 1, -4));
            const size_t drawn = cornersOf(*bot->_nameplate);
            EXPECT_GT(drawn, 0u) << player;
            bot->_nameplate->SetName(ShownName(bot->Nickname, "Bot") + " (Bot)");
            EXPECT_EQ(drawn, cornersOf(*bot->_nameplate)) << player << " " << bot->Nickname;
        }
    }
}

TEST(TeamBattle, NoNameHangsOverBotsThatLie) {
    BattleRoom room(2, "Shooter5x5");
    Choose(room, 0, alphaTeam);
    HoldFire(room);
    const int killed = room.On(0, [] {
        CombatActorBase* bot = FindComponent<CombatActorBase>();
        bot->health->TakeHit({.amount = 2000});
        return ViewOf(bot->gameObject)->Id();
    });
    const auto namesFallen = [&](int player) {
        return room.On(player, [&] {
            const auto* bot = Realtime().FindView(killed)->GetComponentInChildren<CombatActorBase>();
            return std::pair(bot->_nameplate->Enabled(), bot->Ragdoll()->IsRagdolled());
        });
    };
    room.RunSeconds(1);
    for (int player : {0, 1}) EXPECT_EQ(namesFallen(player), std::pair(false, true)) << player;
    room.RunSeconds(6);
    EXPECT_EQ(namesFallen(0), std::pair(true, false)) << "it is back";
}

TEST(TeamBattle, EachPlayerReadsHowManyHeHasBeatenHimself) {
    BattleRoom room(2, "Shooter5x5");
    for (int player : {0, 1}) {
        Choose(room, player, player == 0 ? alphaTeam : deltaTeam);
        HoldFire(room);
    }
    room.RunSeconds(3);
    const auto beaten = [&](int player) {
        return room.On(player, [] { return GamePlayStatsTracker::Instance()->CurrentInfo().KilledEnemies; });
    };
    const int before = beaten(0);
    // Takes the last hit point of a foe. Either the player himself strikes, or one of his bots.
    const auto strike = [&](int player, TeamType foes, bool himself) {
        room.On(player, [&] {
            const auto bots = FindComponents<CombatActorBase>();
            const auto isFoe = [&](auto* bot) { return bot->Team == foes && !bot->dead; };
            CombatActorBase& foe = **std::ranges::find_if(bots, isFoe);
            CombatActorBase& other = **std::ranges::find_if(bots, [&](auto* bot) { return bot->Team != foes; });
            foe.health->currentHp = 1;
            Hit hit{.amount = 200};
            hit.by = himself ? Ref<Component>(*NetPlayer::Instance()) : Ref<Component>(other);
            for (int pellet = 0; pellet < 3; ++pellet) himself ? HurtActor(*foe.health, hit) : foe.health->TakeHit(hit);
        });
        room.RunSeconds(0.5);
    };
    strike(0, deltaTeam, false);
    EXPECT_EQ(beaten(0), before) << "his bots have done it";
    strike(0, deltaTeam, true);
    strike(1, alphaTeam, true);
    EXPECT_EQ(beaten(0), before + 1);
    EXPECT_EQ(beaten(1), 1);
    for (int player : {0, 1})
        EXPECT_EQ(room.On(player, [] { return bl_Extensions::GetKills(Realtime().Me()); }), 1) << player;
    room.On(0, [] {
        Hit hit{.amount = 200};
        hit.cause = DamageCause::Player;
        hit.from = Realtime().Me().Nickname();
        hit.by = Ref<Component>(*NetPlayer::Instance());
        NetPlayer::Of(2)->TakeHit(hit);
    });
    room.RunSeconds(1);
    EXPECT_EQ(beaten(0), before + 2) << "players of the other team count, too";
}

// The bots belong to the host's device. One of each team strikes a foe, who then dies of something else.
TEST(TeamBattle, BotsGetNoPointForWhomTheyHaveOnlyWounded) {
    BattleRoom room(2, "Shooter5x5");
    for (int player : {0, 1}) Choose(room, player, player == 0 ? alphaTeam : deltaTeam);
    HoldFire(room);
    room.RunSeconds(3);
    room.On(0, [&] {
        const auto bots = FindComponents<CombatActorBase>();
        for (int player : {0, 1}) {
            CombatActorBase& bot = **std::ranges::find(bots, room.Seen(1 - player, 0).Team, &CombatActorBase::Team);
            room.Seen(player, 0).TakeHit({.amount = 10, .scores = true, .by = bot});
        }
        DamageData shot = Hit{.amount = 1000, .by = room.Own(0)}.ForRoom();
        shot.Cause = DamageCause::Player;
        shot.From = Realtime().Me().Nickname();
        room.Seen(1, 0).GetComponentInChildren<bl_HitBox>(true)->ReceiveDamage(shot);
        room.Own(0).Health->DoFallDamage(1000);
    });
    room.RunSeconds(0.5);
    for (int player : {0, 1}) EXPECT_FALSE(room.On(player, [] { return LocalPlayer::Instance(); }));
    room.On(1, [] {
        EXPECT_EQ(TeamKills::Instance()->_alphaTeamKills.ValueLabel->GetText(), "1") << "the host has shot him";
        EXPECT_EQ(TeamKills::Instance()->_deltaTeamKills.ValueLabel->GetText(), "0") << "the host has fallen";
    });
}

TEST(TeamBattle, ABlastSparesMatesAndCountsFoes) {
    BattleRoom room(2, "Shooter5x5");
    for (int player : {0, 1}) {
        Choose(room, player, alphaTeam);
        HoldFire(room);
    }
    room.RunSeconds(3);
    const int whole = room.Own(1).Health->GetHealth();
    const int kills = room.On(0, [] { return bl_Extensions::GetKills(Realtime().Me()); });
    const auto blowUp = [&](Vector3 place) {
        room.On(0, [&] {
            GameObject& blast = *bl_ObjectPooling::Instance()->Instantiate("explosion", place, Quaternion::Identity);
            BulletData rocket;
            rocket.Damage = 50;
            blast.GetComponent<bl_ExplosionBase>()->InitExplosion(rocket, nullptr);
        });
    };
    blowUp(room.Own(1).transform.Position() + Vector3::Up);
    for (const auto team : {alphaTeam, deltaTeam}) {
        const auto [bot, before] = room.On(0, [&] {
            const auto bots = FindComponents<CombatActorBase>();
            CombatActorBase& struck = **std::ranges::find(bots, team, &CombatActorBase::Team);
            const Vector3 home = struck.transform.Position();
            struck.transform.SetPosition(room.Own(0).transform.Position() + Vector3::Right);
            const Transform* quarry = struck.targets.FindNearest();
            EXPECT_EQ(quarry && quarry->GetComponentInParent<NetPlayer>(), team == deltaTeam) << "hunts its mate";
            struck.transform.SetPosition(home);
            struck.health->currentHp = 10;
            return std::pair(Ref<CombatActorBase>(struck), struck.transform.Position());
        });
        blowUp(before + Vector3::Up);
        EXPECT_EQ(bot->dead || bot->health->currentHp <= 0, team == deltaTeam);
    }
    room.RunSeconds(0.5);
    EXPECT_EQ(room.Own(1).Health->GetHealth(), whole);
    const auto earned = [&] { return room.On(0, [] { return bl_Extensions::GetKills(Realtime().Me()); }); };
    const int before = earned();
    EXPECT_GT(before, kills);
    // A bomb that the player has placed spares nobody, but a dead mate is no kill.
    room.On(0, [&] {
        const std::string own = Realtime().Me().Nickname();
        room.Seen(1, 0).TakeHit({.amount = 1000, .cause = DamageCause::Explosion, .from = own, .by = room.Own(0)});
    });
    room.RunSeconds(0.5);
    EXPECT_FALSE(room.On(1, [] { return LocalPlayer::Instance(); }));
    EXPECT_EQ(earned(), before);
}

TEST(TeamBattle, ATeamKeepsItsPointsWhoeverComesOrLeaves) {
    BattleRoom room(3, "Shooter5x5");
    for (int player : {0, 1, 2}) Choose(room, player, player == 1 ? deltaTeam : alphaTeam);
    using Score = std::pair<int, int>;
    const auto plates = [&](int player) {
        return room.On(player, [] {
            const auto& [alpha, delta] =
                std::tie(TeamKills::Instance()->_alphaTeamKills, TeamKills::Instance()->_deltaTeamKills);
            return Score(std::stoi(alpha.ValueLabel->GetText()), std::stoi(delta.ValueLabel->GetText()));
        });
    };
    const auto board = [&](int player) {
        return room.On(player, [] {
            const auto board = Leaderboard::Instance();
            board->Show();
            const Score score(std::stoi(board->_teamsAlphaRoot.KillsLabel->GetText()),
                              std::stoi(board->_teamsDeltaRoot.KillsLabel->GetText()));
            board->Hide();
            return score;
        });
    };
    // Bots that have just come still win a few points.
    const auto expectScore = [&](Score least, std::vector<int> players, const char* when) {
        HoldFire(room, players[0]);
        room.RunSeconds(1.5);
        for (int player : players) {
            const auto [alpha, delta] = plates(player);
            EXPECT_EQ(plates(player), plates(players[0])) << when;
            EXPECT_EQ(board(player), plates(player)) << when;
            EXPECT_TRUE(alpha >= least.first && alpha < least.first + 20) << when << ": " << alpha;
            EXPECT_TRUE(delta >= least.second && delta < least.second + 20) << when << ": " << delta;
        }
    };
    room.On(1, [] { bl_Extensions::PostKill(Realtime().Me(), 40); });
    room.On(0, [] {
        const auto bots = FindComponents<CombatActorBase>();
        for (CombatActorBase* bot : bots)
            for (int kill = 0; kill < 100; ++kill) Hit{.scores = true, .by = *bot}.CreditKill(alphaTeam);
    });
    expectScore({0, 240}, {0, 1, 2}, "at first");
    room.Leave(1);
    room.On(2, [] { bl_Extensions::PostKill(Realtime().Me(), 60); });
    expectScore({60, 240}, {0, 2}, "he has left");
    const int back = room.ComeLate();  // player 1 comes back too, but only looks on
    Choose(room, back, deltaTeam);
    expectScore({60, 240}, {0, 1, 2, back}, "another comes in place of a bot");
    room.On(back, [] { bl_Extensions::PostKill(Realtime().Me(), 30); });
    expectScore({60, 270}, {0, 1, 2, back}, "he wins more");
    room.Leave(0);
    expectScore({60, 270}, {2, back}, "the host has left");
    room.On(2, [] { TeamBattle::Instance()->EndRound(); });
    room.RunSeconds(1);
    for (int player : {2, back})
        EXPECT_EQ(room.On(player, [] { return Leaderboard::Instance()->_teamFinishTitle->GetText(); }),
                  player == back ? "Your team is win!" : "Your team is lose!");
    room.On(back, [] { bl_Extensions::PostKill(Realtime().Me(), 50); });
    room.RunSeconds(1);
    room.On(2, [] { Leaderboard::Instance()->TeamRestart(); });
    Choose(room, 2, alphaTeam);
    expectScore({0, 0}, {2}, "the next round begins");
}

TEST(TeamBattle, APlayerWhoComesBackKeepsHisKillsUntilTheNextRound) {
    BattleRoom room(3, "Shooter5x5", false);
    for (int player : {0, 1, 2}) Choose(room, player, player == 1 ? deltaTeam : alphaTeam);
    const auto kills = [&](int of) {
        const int number = room.Client(of).Me().Number();
        return room.On(0, [&] { return bl_Extensions::GetKills(*Realtime().CurrentRoom()->Find(number)); });
    };
    room.On(1, [] { bl_Extensions::PostKill(Realtime().Me(), 5); });
    room.On(2, [] { bl_Extensions::PostKill(Realtime().Me(), 3); });
    room.Leave(1);
    room.ComeBack(1);
    EXPECT_EQ(kills(1), 5);
    room.Leave(1);
    room.Leave(2);
    room.On(0, [] { TeamBattle::Instance()->EndRound(); });
    room.RunSeconds(1);
    room.On(0, [] { Leaderboard::Instance()->TeamRestart(); });
    Choose(room, 0, alphaTeam);
    room.ComeBack(1);
    EXPECT_EQ(kills(1), 0) << "he won them in the round before";
}

TEST(TeamBattle, WhatIsWonWhileTheHostIsSilentCounts) {
    BattleRoom room(4, "Shooter5x5", false);
    for (int player : {0, 1, 2, 3}) Choose(room, player, player % 2 ? deltaTeam : alphaTeam);
    const auto win = [&](int player, int kills) {
        room.On(player, [&] { bl_Extensions::PostKill(Realtime().Me(), kills); });
        room.RunSeconds(0.1);
    };
    const auto score = [&](int player) {
        return room.On(player, [] {
            const auto rounds = TeamKills::Instance();
            return rounds->_alphaTeamKills.ValueLabel->GetText() + ":" + rounds->_deltaTeamKills.ValueLabel->GetText();
        });
    };
    win(0, 3);
    room.RunSeconds(1);
    ASSERT_EQ(score(2), "3:0");
    // The line of one host after the other breaks, and it takes a while until the others notice.
    const auto breakLine = [&](int host) {
        room.On(host, [] {
            TeamBattle& battle = *TeamBattle::Instance();
            battle.SetEnabled(false);
            ViewOf(battle.gameObject)->streaming = false;
        });
    };
    breakLine(0);
    win(0, 1);
    win(3, 2);
    room.Leave(3);
    const int late = room.ComeLate();
    Choose(room, late, deltaTeam);
    win(late, 4);
    breakLine(1);
    room.Leave(0);
    win(2, 5);
    room.Leave(1);
    for (int player : {2, late}) EXPECT_EQ(score(player), "9:6") << player;
}

// The host tells the others the score, and does not know of the last kills yet.
TEST(TeamBattle, KillsCountThoughTheHostLeavesBeforeHearingOfThem) {
    BattleRoom room(3, "Shooter5x5", false);
    for (int player : {0, 1, 2}) Choose(room, player, player == 1 ? deltaTeam : alphaTeam);
    room.SetLine(0, 1);
    room.On(1, [] { bl_Extensions::PostKill(Realtime().Me(), 5); });
    room.RunSeconds(0.9);
    room.Leave(0);
    for (int player : {1, 2})
        EXPECT_EQ(room.On(player, [] { return TeamKills::Instance()->_deltaTeamKills.ValueLabel->GetText(); }), "5")
            << player;
}

// A player begins a new round. The host hears of it a second later, and tells the old score once more.
TEST(TeamBattle, TheScoreOfTheLastRoundDoesNotComeBackWhenTheHostLeaves) {
    BattleRoom room(3, "Shooter5x5", false);
    for (int player : {0, 1, 2}) Choose(room, player, player == 1 ? deltaTeam : alphaTeam);
    room.On(1, [] { bl_Extensions::PostKill(Realtime().Me(), 5); });
    room.RunSeconds(1);
    room.On(0, [] { TeamBattle::Instance()->EndRound(); });
    room.RunSeconds(1);
    room.SetLine(0, 1);
    room.On(1, [] { TeamBattle::Instance()->RestartGame(); });
    room.RunSeconds(5);
    room.Leave(0);
    room.RunSeconds(2);
    for (int player : {1, 2})
        EXPECT_EQ(room.On(player, [] { return TeamKills::Instance()->_deltaTeamKills.ValueLabel->GetText(); }), "0")
            << player;
}

TEST(TeamBattle, KillsCountAtOnceForTheSideThatTheKillerIsOn) {
    BattleRoom room(3, "Shooter5x5", false);
    for (int player : {0, 1, 2}) Choose(room, player, player == 1 ? deltaTeam : alphaTeam);
    for (int player : {0, 1})
        room.On(player, [&] {
            Player& me = Realtime().Me();
            bl_Extensions::PostKill(me, 3 + player);
            bl_Extensions::SetPlayerTeam(me, player == 1 ? Team::Team1 : Team::Team2);
        });
    room.RunSeconds(0.2);
    room.On(2, [] {
        EXPECT_EQ(TeamKills::Instance()->_alphaTeamKills.ValueLabel->GetText(), "3");
        EXPECT_EQ(TeamKills::Instance()->_deltaTeamKills.ValueLabel->GetText(), "4");
    });
}

// Games of earlier versions count only their players' kills, and the score if they run the battle.
TEST(TeamBattle, KillsOfFriendsWithAnEarlierVersionCount) {
    const auto score = [](BattleRoom& room, int player) {
        room.RunSeconds(1.5);
        return room.On(player, [] {
            const auto rounds = TeamKills::Instance();
            return rounds->_alphaTeamKills.ValueLabel->GetText() + ":" + rounds->_deltaTeamKills.ValueLabel->GetText();
        });
    };
    const auto playEarlierVersion = [](BattleRoom& room, int player) {
        room.On(player, [] { Realtime().Me().Set(PropertiesKeys::AddsToTeamScore, {}); });
        room.RunSeconds(0.5);
    };
    const auto haveKills = [](BattleRoom& room, int player, int kills) {
        room.On(player, [&] { Realtime().Me().Set(PropertiesKeys::KillsKey, kills); });
        room.RunSeconds(0.1);
    };

    BattleRoom room(4, "Shooter5x5", false);
    for (int player : {2, 3}) playEarlierVersion(room, player);
    for (int player : {0, 1, 2, 3}) Choose(room, player, player == 2 ? deltaTeam : alphaTeam);
    for (int kills : {1, 2, 3}) haveKills(room, 2, kills);
    haveKills(room, 3, 2);
    room.On(1, [] { bl_Extensions::PostKill(Realtime().Me(), 10); });
    for (int player : {0, 1, 2, 3}) EXPECT_EQ(score(room, player), "12:3") << player;
    const int late = room.ComeLate();
    room.Leave(0);
    haveKills(room, 2, 4);
    EXPECT_EQ(score(room, late), "12:4");
    room.On(1, [] { TeamBattle::Instance()->RestartGame(); });
    EXPECT_EQ(score(room, 1), "0:0");
    haveKills(room, 2, 1);
    EXPECT_EQ(score(room, 1), "0:1");

    BattleRoom other(3, "Shooter5x5", false);
    playEarlierVersion(other, 0);
    other.On(0, [] { TeamBattle::Instance()->SetEnabled(false); });
    for (int player : {0, 1, 2}) Choose(other, player, alphaTeam);
    other.On(0, [] { ViewOf(TeamKills::Instance()->gameObject)->Call("UpdateKills", Target::All.ViaServer(), 4, 7); });
    EXPECT_EQ(score(other, 1), "4:7");
    other.Leave(0);
    EXPECT_EQ(score(other, 1), "4:7") << "the host with the earlier version has left";
}

// The host ends the round by his own clock, and hears of the last kills afterwards.
TEST(TeamBattle, WhatWasWonBeforeTheWhistleCountsWheneverTheHostHearsOfIt) {
    BattleRoom room(2, "Shooter5x5", false);
    Choose(room, 0, alphaTeam);
    Choose(room, 1, deltaTeam);
    const auto win = [&](int player, int kills) {
        room.On(player, [&] { bl_Extensions::PostKill(Realtime().Me(), kills); });
    };
    room.SetLine(0, 1);
    win(1, 5);
    room.On(0, [] { TeamBattle::Instance()->EndRound(); });
    room.RunSeconds(4);
    win(0, 7);  // kills after the end of the round, which don't count
    room.RunSeconds(4);
    const int late = room.ComeLate();
    for (int player : {0, 1, late})
        EXPECT_EQ(room.On(player,
                          [] {
                              const auto board = Leaderboard::Instance();
                              return board->_teamsAlphaRoot.KillsLabel->GetText() + ":" +
                                     board->_teamsDeltaRoot.KillsLabel->GetText();
                          }),
                  "0:5")
            << player;
}

// The bots come through the doors instead of shooting at them.
TEST(TeamBattle, TheBotsOfASchoolFindEachOther) {
    MapRoom room("School", 1, {.name = "room", .properties = {{"GameMode", "Shooter5x5"}, {"WithBots", true}}});
    auto as = room.As(0);
    TeamSelector::Instance()->SetTeam(alphaTeam);
    std::map<TeamType, int> fallen;
    CombatActorBase::OnDie->Add([&](CombatActorBase* bot) { ++fallen[bot->Team]; });
    room.PassSeconds(100);
    EXPECT_GE(fallen[alphaTeam] + fallen[deltaTeam], 2) << "the player only looks on";
}

TEST(TeamBattle, ARoundEndsOnceAndTheNextHostBeginsAnother) {
    BattleRoom room(3, "Shooter5x5");
    for (int player : {0, 1, 2}) Choose(room, player, player == 1 ? deltaTeam : alphaTeam);
    room.PassSeconds(TimeLeft(room, 0) - 4);
    EXPECT_FALSE(room.On(2, [] { return Leaderboard::Instance()->IsFinished(); }));
    room.Leave(0);
    room.RunSeconds(2.5);
    for (int player : {1, 2}) {
        auto as = room.As(player);
        EXPECT_TRUE(Leaderboard::Instance()->IsFinished()) << player;
        EXPECT_TRUE(FindComponents<CombatActorBase>().empty()) << player;
    }
    const auto score = [] {
        const auto board = Leaderboard::Instance();
        return board->_teamsAlphaRoot.KillsLabel->GetText() + ":" + board->_teamsDeltaRoot.KillsLabel->GetText();
    };
    EXPECT_NE(room.On(1, score), "0:0");
    const int late = room.ComeLate();
    for (int player : {2, late}) EXPECT_EQ(room.On(player, score), room.On(1, score)) << player;
    room.On(1, [] { Leaderboard::Instance()->TeamRestart(); });
    room.RunSeconds(1);
    EXPECT_TRUE(room.On(2, [] { return !TeamBattle::Instance()->IsRoundEnded; }));
    Choose(room, 1, deltaTeam);
    EXPECT_NEAR(TimeLeft(room, 2), 238, 1);
    EXPECT_EQ(BotsOf(room, 2), "3 2");
    room.On(2, [] {
        NetworkView& rounds = *ViewOf(TeamKills::Instance()->gameObject);
        rounds.Call("OnRoundEnd", Target::Others);
        rounds.Call("UpdateKills", Target::Others, 900, 0);
        ViewOf(TeamBattle::Instance()->gameObject)->Call("ResetRound", Target::Others, 0);
    });
    room.RunSeconds(1.5);
    EXPECT_EQ(BotsOf(room, 1), "3 2") << "a guest ends nothing";
    EXPECT_TRUE(room.On(1, [] { return TeamBattle::Instance()->IsMasterStartsGame; }));
}

TEST(TeamBattle, ItsEndAndTheChoiceOfATeamHaveTheScreenToThemselves) {
    BattleRoom room(2, "Shooter5x5");
    const auto seesGame = [&](int player) {
        return room.On(player, [] { return MainUIManager::Instance()->mainPlayScreen->ActiveSelf(); });
    };
    for (int player : {0, 1}) {
        EXPECT_FALSE(seesGame(player)) << player;
        Choose(room, player, player == 0 ? alphaTeam : deltaTeam);
        EXPECT_TRUE(seesGame(player)) << player;
    }
    room.On(0, [] { Chat::Instance()->SwapQuickChatVisibility(true); });
    room.RunSeconds(1);
    EXPECT_TRUE(room.On(0, [] { return Input().IsTyping(); }));
    room.On(0, [] { TeamKills::Instance()->EndRound(); });
    room.RunSeconds(1);
    for (int player : {0, 1}) {
        room.On(player, [] {
            MainUIManager::Instance()->SetActiveDeathScreen(false);  // as when the player is alive again
            const auto board = Leaderboard::Instance();
            EXPECT_EQ(board->_teamsAlphaRoot.Header->color, bl_Extensions::GetTeamColor(Team::Team1));
            EXPECT_EQ(board->_teamsDeltaRoot.Header->color, bl_Extensions::GetTeamColor(Team::Team2));
        });
        EXPECT_FALSE(seesGame(player)) << player;
    }
    room.On(0, [] { Leaderboard::Instance()->TeamRestart(); });
    room.RunSeconds(1);
    EXPECT_FALSE(seesGame(0));
    Choose(room, 0, deltaTeam);
    EXPECT_TRUE(seesGame(0));
    EXPECT_FALSE(room.On(0, [] { return Input().IsTyping(); })) << "keys walk again";
}

TEST(Battles, ShowMessagesBelowTheirPanels) {
    for (const char* mode : {"Shooter5x5", "KillOrDie"}) {
        BattleRoom room(1, mode);
        auto as = room.As(0);
        const Transform& screen = MainUIManager::Instance()->mainPlayScreen->GetTransform();
        screen.gameObject.SetActive(true);  // the choice of a team hides it
        Vector3 message[4], panel[4];
        screen.Find("Message")->GetComponent<CanvasRect>()->GetWorldCorners(message);
        for (const char* name : {"TeamKills", "BossHealth", "BossTimer"})
            if (Transform* each = screen.Find(name)) {
                each->gameObject.SetActive(true);
                each->GetComponentInParent<Canvas>()->Rebuild();
                each->GetComponent<CanvasRect>()->GetWorldCorners(panel);
                EXPECT_LE(message[1].y, panel[0].y) << name;
            }
    }
}

// --- Bosses ---

CombatActorBase* Boss() {
    CombatActorBase* boss = KillOrDieController::Instance()->currentActor.Get();
    return boss && !boss->dead ? boss : nullptr;
}

TEST(KillOrDie, AllBossesComeInTurnWithTheirHitPoints) {
    BattleRoom room(2, "KillOrDie");
    const auto bosses = room.On(0, [] { return KillOrDieController::Instance()->SonicsHps; });
    ASSERT_EQ(bosses.size(), 7u);
    for (size_t i = 0; i <= bosses.size(); ++i) {
        const auto& [type, strength] = bosses[i % bosses.size()];
        ASSERT_TRUE(room.RunUntil([&] { return room.On(1, Boss) && room.On(0, Boss); }, 20)) << i;
        room.RunSeconds(4);  // nothing hurts a new boss at first
        for (int player : {0, 1}) {
            auto as = room.As(player);
            EXPECT_EQ(Boss()->gameObjectType, type) << player;
            EXPECT_EQ(Boss()->health->maxHP, strength) << player;
            EXPECT_EQ(Boss()->health->currentHp, strength) << player;
            EXPECT_TRUE(Boss()->isActive) << player;
            EXPECT_EQ(FindComponents<CombatActorBase>().size(), 1u) << player;
        }
        room.On(0, [] { Boss()->health->TakeDamage(10'000, true); });
        room.RunSeconds(0.5);
        EXPECT_FALSE(room.On(1, Boss));
    }
}

TEST(KillOrDie, AGuestsSofaKnocksTheBossOverButDoesntTakeItFromTheMatch) {
    BattleRoom room(2, "KillOrDie");
    ASSERT_TRUE(room.RunUntil([&] { return room.On(1, Boss) && room.On(0, Boss); }, 20));
    for (const int player : {0, 1}) room.On(player, [] { NetPlayer::Instance()->MoveTo({0, 0.5f, 60}); });
    const int sofa = room.On(1, [] {
        return GameObjectManager::Instance()
            ->SpawnNewObjectInRealtimeNetwork(GameObjectType::SofaGreen, {9, 0, 9}, {}, false, false, "")
            ->View()
            .Id();
    });
    room.RunSeconds(4);
    room.On(1, [&] {
        auto& thrown = *Realtime().FindView(sofa)->GetComponentInChildren<InteractableGravyObject>(true);
        thrown.transform.SetPosition(Boss()->transform.Position() + Vector3(-3, 1, 0));
        thrown.Throw();
        thrown.slung = true;
        thrown.SetRbVelocity({15, 1, 0});
    });
    for (int i = 0; i < 60; ++i) {
        room.Step();
        ASSERT_TRUE(room.On(0, [] { return Boss()->IsMine(); })) << i;
    }
    EXPECT_TRUE(room.On(0, [] { return Boss()->Ragdoll()->IsRagdolled(); }));
}

TEST(KillOrDie, GoesOnWhoeverLeavesAndHoweverABossEnds) {
    BattleRoom room(3, "KillOrDie");
    room.RunSeconds(5);
    const auto clock = [&](int player) {
        return room.On(player, [] { return KillOrDieUI::Instance()->timerTxt->GetText(); });
    };
    EXPECT_EQ(clock(1), clock(0));
    room.Leave(0);  // while the countdown runs
    ASSERT_TRUE(room.RunUntil([&] { return room.On(2, Boss) != nullptr; }, 20));
    room.RunSeconds(4);
    room.On(1, [] { Boss()->health->TakeDamage(250, true); });
    room.RunSeconds(0.5);
    const int late = room.ComeLate();
    for (int player : {1, 2, late}) {
        auto as = room.As(player);
        ASSERT_TRUE(Boss()) << player;
        EXPECT_EQ(Boss()->health->currentHp, 750) << player;
        EXPECT_NEAR(KillOrDieUI::Instance()->healthbar->fillAmount, 0.75f, 0.01f) << player;
    }
    room.Leave(1);  // while all fight
    EXPECT_TRUE(room.On(2, [] { return Boss() && Boss()->IsMine() && Boss()->isActive; }));
    // Removes the boss on all devices, as when a frozen boss shatters.
    room.On(2, [] { Realtime().DestroyForAll(ViewOf(Boss()->gameObject)->gameObject); });
    room.RunSeconds(2);
    ASSERT_TRUE(room.RunUntil([&] { return room.On(late, Boss) != nullptr; }, 25));
    EXPECT_EQ(room.On(late, [] { return FindComponents<CombatActorBase>().size(); }), 1u);
    EXPECT_EQ(room.On(late, [] { return Boss()->gameObjectType; }), GameObjectType::SonicRed);
}

TEST(KillOrDie, WhatAGuestBringsIsNoBoss) {
    BattleRoom room(2, "KillOrDie");
    ASSERT_TRUE(room.RunUntil([&] { return room.On(0, Boss) && room.On(1, Boss); }, 20));
    const auto bosses = [&] { return std::pair(room.On(0, Boss), room.On(1, Boss)); };
    const auto before = bosses();
    for (const auto type : {GameObjectType::SonicDevil, GameObjectType::ToiletSoldier}) {
        auto as = room.As(1);
        SpawnActor(type, {0, 0.2f, 6}, {});
    }
    room.RunSeconds(2);
    EXPECT_EQ(room.On(0, [] { return FindComponents<CombatActorBase>().size(); }), 3u);
    EXPECT_EQ(bosses(), before);
}

TEST(KillOrDie, ABossGoesAfterThePlayers) {
    BattleRoom room(2, "KillOrDie");
    for (int player : {0, 1}) room.On(player, [&] { NetPlayer::Instance()->MoveTo({10, 0.2f, 10 + 3.0f * player}); });
    ASSERT_TRUE(room.RunUntil([&] { return room.On(0, Boss) != nullptr; }, 20));
    EXPECT_TRUE(room.RunUntil(
        [&] {
            return room.On(0, [] { return NetPlayer::Instance()->HitPoints() < 100; }) ||
                   room.On(1, [] { return NetPlayer::Instance()->HitPoints() < 100; });
        },
        15));
}

}  // namespace
}  // namespace game
