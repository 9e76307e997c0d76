#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/SimpleWeapon.h"
#include "catalogue/GameObjectManager.h"
#include "core/CustomGameplayTools.h"
#include "engine/ui/Pointer.h"
#include "game/online/MatchRoom.h"
#include "online/lobby/GameMode.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "online/session/bl_Extensions.h"
#include "player/GamePlayStatsTracker.h"
#include "player/ShootButton.h"
#include "world/Bomb.h"

namespace game {
namespace {

using TarnwickOnline::bl_Extensions;

// Players of one team with all their guns, before enemies who are easily killed.
class Hunters : public MatchRoom {
public:
    explicit Hunters(int players) : MatchRoom(players) {
        for (int player = 0; player < players; ++player) Own(player).SetTeam(TeamType::Alpha);
    }
    // Lets the host place an enemy that has 4 hit points left. Returns its view.
    int Bring(GameObjectType type, Vector3 place) {
        const int view = Spawn(0, type, place);
        for (int player = 0; player < Players(); ++player) Enemy(player, view)->currentHp = 4;
        return view;
    }
    int Spawn(int player, GameObjectType type, Vector3 place) {
        int view = 0;
        {
            auto as = As(player);
            view = GameObjectManager::Instance()
                       ->SpawnNewObjectInRealtimeNetwork(type, place, {}, false, false, "")
                       ->View()
                       .Id();
        }
        RunSeconds(1.5);
        return view;
    }
    template <class T> T* Find(int player, int view) {
        auto as = As(player);
        const NetworkView* shell = Realtime().FindView(view);
        return shell ? shell->GetComponentInChildren<T>(true) : nullptr;
    }
    CombatActorHealth* Enemy(int player, int view) { return Find<CombatActorHealth>(player, view); }
    bool IsDead(int view) {
        const CombatActorHealth* enemy = Enemy(0, view);
        return !enemy || enemy->currentHp <= 0;
    }
    void ClearAway(int view) {
        auto as = As(0);
        if (const NetworkView* body = Realtime().FindView(view)) Realtime().DestroyForAll(body->gameObject);
    }
    void Aim(int player, int gun, Vector3 target) {
        {
            auto as = As(player);
            Own(player).ChangeWeapon(gun);
        }
        RunSeconds(0.7);
        auto as = As(player);
        Own(player).LookAlong(Quaternion::LookRotation(target - Own(player).Eyes()->transform.Position()));
    }
    void HoldFire(int player, bool on) {
        auto as = As(player);
        Pointer finger;
        on ? ShootButton::Instance()->OnPointerDown(finger) : ShootButton::Instance()->OnPointerUp(finger);
    }
    // "kills, enemies beaten": the first number is what the other players read, too, the second one is from the
    // player's own statistics.
    std::string Won(int player) {
        auto as = As(player);
        return std::to_string(bl_Extensions::GetKills(Realtime().Me())) + ", " +
               std::to_string(GamePlayStatsTracker::Instance()->CurrentInfo().KilledEnemies);
    }
};

constexpr int rifle = 0, shotgun = 2, crowbar = 5, rocketLauncher = 7, flameThrower = 18, missileLauncher = 21;

TEST(Kills, CountOnceForWhoeverHasKilledWithWhateverItWas) {
    enum Who { Host, Guest, GuestOfOlderGame };
    for (const Who who : {Host, Guest, GuestOfOlderGame}) {
        Hunters room(2);
        const int player = who == Host ? 0 : 1;
        if (who == Guest) room.SetLine(1, 0.1, 0.02, 0.02);
        if (who == GuestOfOlderGame)  // as on devices with an older game, whose host tells nobody of his kills
            for (int each : {0, 1}) {
                auto as = room.As(each);
                Realtime().Me().Set(TarnwickOnline::PropertiesKeys::KillsAreTold, {});
            }
        room.RunSeconds(1);
        int count = 0;
        const auto expectKill = [&](int enemy, const char* weapon) {
            EXPECT_TRUE(room.RunUntil([&] { return room.IsDead(enemy); }, 15)) << weapon;
            room.HoldFire(player, false);
            room.RunSeconds(2);
            room.ClearAway(enemy);
            ++count;
            const std::string one = std::to_string(count);
            EXPECT_EQ(room.Won(player), one + ", " + one) << weapon << " of " << who;
            EXPECT_EQ(room.Won(1 - player), "0, 0");
        };
        for (const auto& [gun, name] : {std::pair(rifle, "rifle"),
                                        {shotgun, "shotgun"},
                                        {rocketLauncher, "rocket launcher"},
                                        {missileLauncher, "missile launcher"},
                                        {flameThrower, "flame thrower"}}) {
            const Vector3 place(3.0f * float(player), 0, gun == flameThrower ? 4.0f : 12.0f);
            const int enemy = room.Bring(count % 2 ? GameObjectType::CameraMan : GameObjectType::Stallker, place);
            room.Aim(player, gun, place + Vector3::Up);
            room.HoldFire(player, true);
            expectKill(enemy, name);
        }
        const Vector3 place(3.0f * float(player), 0, 20);
        const int enemy = room.Bring(GameObjectType::CameraMan, place);
        const int bomb = room.Spawn(player, GameObjectType::Mortar, place + Vector3(1, 0.5f, 0));
        {
            auto as = room.As(player);
            room.Find<Bomb>(player, bomb)->GoOff(Vector3::Up);
        }
        expectKill(enemy, "bomb");
        const int erased = room.Bring(GameObjectType::CameraMan, place);
        {
            auto as = room.As(player);
            room.Enemy(player, erased)->TakeHit({.amount = INFINITY, .by = room.Own(player)});
        }
        expectKill(erased, "bomb that leaves nobody");
        const Vector3 near(place.x, 0, 8);
        const int frozen = room.Bring(GameObjectType::CameraMan, near);
        {
            auto as = room.As(0);
            CustomGameplayTools::InvokeActionForAllGameTypes("FreezeIce", room.Enemy(0, frozen)->actor.Get(), {},
                                                             Target::All);
        }
        room.RunSeconds(3);  // until the frozen enemy topples over
        room.Aim(player, rifle, room.Enemy(player, frozen)->actor->ropePoint->Position());
        room.HoldFire(player, true);
        expectKill(frozen, "broken ice");
    }
}

TEST(TeamHits, SpareActorsOfTheOwnTeam) {
    for (const int gun : {rifle, crowbar, rocketLauncher})
        for (const TeamType team : {TeamType::Alpha, TeamType::Delta}) {
            Hunters room(2);
            const Vector3 place(0, 0, gun == crowbar ? 1.5f : 4.0f);
            const int actor = room.Spawn(1, GameObjectType::CameraMan, place);
            for (int player : {0, 1}) {
                auto as = room.As(player);
                TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::Shooter5x5;
                room.Enemy(player, actor)->actor->SetTeam(team);
            }
            room.Aim(0, gun, place + Vector3::Up);
            const float before = room.Enemy(1, actor)->currentHp;
            room.HoldFire(0, true);
            room.RunSeconds(1);
            room.HoldFire(0, false);
            room.RunSeconds(1);
            const CombatActorHealth* left = room.Enemy(1, actor);
            EXPECT_EQ(!left || left->currentHp < before, team == TeamType::Delta) << "gun " << gun;
        }
}

TEST(TeamHits, ByBotsSparePlayersOfTheirTeam) {
    Hunters room(2);
    const int bot = room.Spawn(0, GameObjectType::Combine, {9, 0, 9});
    room.RunSeconds(2);  // until the players can be hurt
    for (const TeamType team : {TeamType::Alpha, TeamType::Delta})
        for (const int player : {0, 1}) {
            const int before = room.Own(player).Health->GetHealth();
            {
                auto as = room.As(0);
                TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::Shooter5x5;
                CombatActorBase& shooter = *room.Enemy(0, bot)->actor;
                shooter.SetTeam(team);
                const Vector3 heart = room.Seen(player, 0).transform.Position() + Vector3::Up * 1.2f;
                auto* gun = shooter.GetComponentInChildren<SimpleWeapon>(true);
                gun->transform.SetPosition(heart + Vector3::Forward * 3);
                gun->Fire(heart);
            }
            room.RunSeconds(0.5);
            EXPECT_EQ(room.Own(player).Health->GetHealth() < before, team == TeamType::Delta) << player;
        }
}

TEST(Kills, BelongToOneOfTwoAndNotToHimWhoseAllyHasStruck) {
    Hunters room(3);
    for (int guest : {1, 2}) room.SetLine(guest, 0.1 * guest, 0.02);
    const Vector3 place(4, 0, 10);
    for (int guest : {1, 2}) room.Aim(guest, rifle, place + Vector3::Up);
    constexpr int enemies = 6;
    for (int i = 0; i < enemies; ++i) {
        const int enemy = room.Bring(GameObjectType::CameraMan, place);
        for (int guest : {1, 2}) room.HoldFire(guest, true);
        EXPECT_TRUE(room.RunUntil([&] { return room.IsDead(enemy); }));
        for (int guest : {1, 2}) room.HoldFire(guest, false);
        room.RunSeconds(1.5);
        room.ClearAway(enemy);
    }
    const auto won = [&](int player) { return std::stoi(room.Won(player)); };
    EXPECT_EQ(won(1) + won(2), enemies);
    EXPECT_EQ(won(0), 0);

    const int before = won(1);
    const int ally = room.Spawn(1, GameObjectType::CameraMan, {8, 0, 4}),
              enemy = room.Bring(GameObjectType::CameraMan, place);
    {
        auto as = room.As(1);
        room.Enemy(1, enemy)->TakeHit({.amount = 50, .by = *room.Enemy(1, ally)->actor});
    }
    room.RunSeconds(1);
    EXPECT_TRUE(room.IsDead(enemy));
    EXPECT_EQ(won(1), before);
}

}  // namespace
}  // namespace game
