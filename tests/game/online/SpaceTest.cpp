#include <gtest/gtest.h>

#include <stdexcept>

#include "actors/CombatActorHealth.h"
#include "core/Authority.h"
#include "core/ModeRules.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "game/online/MapRoom.h"
#include "modes/MissionsController.h"
#include "online/lobby/GameMode.h"
#include "online/play/LootArea.h"
#include "online/play/LootHolder.h"
#include "online/play/OnlineActorKinds.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_Extensions.h"
#include "online/space/HangarLaunch.h"
#include "online/space/MissionsInterface.h"
#include "online/space/Planet.h"
#include "online/space/ShipBoosters.h"
#include "online/space/ShipScreen.h"
#include "online/space/StartShip_Vehicle.h"
#include "online/vehicles/Car_Vehicle.h"
#include "online/vehicles/OrbitCamera.h"
#include "online/vehicles/Turret_Vehicle.h"
#include "online/vehicles/guns/Missile.h"
#include "online/vehicles/guns/Targets.h"
#include "player/MainUIManager.h"
#include "player/RespawnButton.h"
#include "player/VehicleExitButton.h"
#include "player/ViewController.h"
#include "vehicles/FlyGameController.h"

namespace game::TarnwickOnline {
namespace {

// Players of a room in the space map.
class Space : public MapRoom {
public:
    explicit Space(int players) : MapRoom("Galaxy_Online", players) {}

    void Leave(int player) {
        {
            auto as = As(player);
            Realtime().LeaveRoom();
        }
        RunSeconds(1);
    }

    // The ship with this view on the device of the player; null when it is gone.
    StartShip_Vehicle* Ship(int player, int view) {
        auto as = As(player);
        const NetworkView* found = Realtime().FindView(view);
        return found ? found->GetComponent<StartShip_Vehicle>() : nullptr;
    }
    std::vector<int> Ships(int player) {
        auto as = As(player);
        std::vector<int> views;
        for (const auto* ship : FindComponents<StartShip_Vehicle>()) views.push_back(ViewOf(ship->gameObject)->Id());
        return views;
    }
    void Board(int player, int view) {
        auto as = As(player);
        ViewController::Instance()->ActivateCar(*Ship(player, view));
    }
    void GetOut(int player) {
        {
            auto as = As(player);
            ViewController::Instance()->ActivateCharacter(true);
        }
        RunSeconds(0.5);
    }
    // The player boards a ship in the hangar and is shot into space.
    void FlyOut(int player, int view) {
        Board(player, view);
        RunSeconds(4);
    }
    void Put(int player, int view, Vector3 place) {
        {
            auto as = As(player);
            auto* body = Ship(player, view)->GetComponent<Body>();
            body->SetVelocity({});
            body->transform.SetPosition(place);
        }
        RunSeconds(0.6);
    }
    MissionsController& Missions(int player) {
        auto as = As(player);
        return *MissionsController::Instance();
    }
    Vector3 NextStart(int player) {
        auto as = As(player);
        const MissionsController& missions = Missions(player);
        return missions._missions[size_t(missions.Mission())].AreaPoint->Position();
    }
    // The middle of Earth's land. Earth is the lowest planet.
    Vector3 Earth() {
        auto as = As(0);
        const auto planets = FindComponents<Planet>();
        if (planets.empty()) throw std::runtime_error("the map has no planets");
        const auto height = [](const Planet* each) { return each->transform.Position().y; };
        return (*std::ranges::min_element(planets, {}, height))->transform.Position();
    }
    // All enemies of the mission that is fought, as this player sees them.
    std::vector<CombatActorBase*> Enemies(int player) {
        auto as = As(player);
        std::vector<CombatActorBase*> alive;
        for (CombatActorBase* actor : FindComponents<CombatActorBase>())
            if (!actor->dead) alive.push_back(actor);
        return alive;
    }
    // Kills the enemy. `player` must be the host, whose device counts the hit.
    void Kill(int player, CombatActorBase& enemy) {
        auto as = As(player);
        enemy.health->TakeHit({.amount = 10000, .countedBy = Hit::Device::Host});
    }
    // The second player wins all missions before this one with his ship, and begins it.
    void BeginMission(int mission, int ship) {
        for (; Missions(0).Mission() < mission; RunSeconds(0.5)) {
            Put(1, ship, NextStart(1));
            while (!Enemies(0).empty()) {
                Kill(0, *Enemies(0).front());
                RunSeconds(0.3);
            }
        }
        Put(1, ship, NextStart(1));
    }
};

TEST(Space, TwoFlyOutOfTheHangarAndSeeEachOtherGlide) {
    Space room(2);
    const auto ships = room.Ships(0);
    ASSERT_EQ(ships.size(), 5u);
    ASSERT_EQ(room.Ships(1), ships);
    room.Board(0, ships[1]);
    room.FlyOut(1, ships[3]);
    for (int player : {0, 1}) {
        for (const int flown : {1, 2}) {
            StartShip_Vehicle* ship = room.Ship(player, ships[flown == 1 ? 1 : 3]);
            EXPECT_GT(ship->transform.Position().z, 100) << player;
            EXPECT_TRUE(ship->playerIn) << player;
            EXPECT_EQ(ship->Active, flown == player + 1);
        }
        EXPECT_LT(room.Ship(player, ships[0])->transform.Position().z, 20) << "nobody is in it";
    }
    const auto place = [&](int player) { return room.Ship(player, ships[3])->transform.Position(); };
    const auto hold = [&](bool on) {
        auto as = room.As(1);
        FlyGameController::Instance()->nitro = on;
    };
    hold(true);
    float jerk = 0, apart = 0;
    Vector3 before = place(0), step;
    for (int i = 0; i < 90; ++i) {
        room.Step();
        const Vector3 now = place(0), moved = now - std::exchange(before, now);
        if (i > 30) jerk = std::max(jerk, (moved - step).Length());
        if (i > 30) apart = std::max(apart, Vector3::Distance(now, place(1)));
        step = moved;
    }
    for (const int player : {0, 1})
        EXPECT_TRUE(room.Ship(player, ships[3])->_nitroEffects.front()->ActiveSelf()) << player;
    hold(false);
    EXPECT_GT(step.Length(), 0.7f) << "metres a frame";
    EXPECT_LT(jerk, 0.8f);
    EXPECT_LT(apart, 6);
    // A player who gets out in space leaves a ship that stands still.
    room.GetOut(1);
    EXPECT_FALSE(room.Ship(0, ships[3])->playerIn);
    EXPECT_FALSE(room.Ship(1, ships[3])->Active);
}

TEST(Space, WhoseShipIsRemovedDuringItsLaunchSeesWithHisOwnEyesAgain) {
    Space room(1);
    const int ship = room.Ships(0).front();
    room.Board(0, ship);
    room.RunSeconds(1);
    auto as = room.As(0);
    const auto isSeenFromOutside = [] { return FindComponent<HangarLaunch>()->view->gameObject.ActiveSelf(); };
    EXPECT_TRUE(isSeenFromOutside());
    Remove(room.Ship(0, ship)->gameObject);
    room.RunSeconds(1);
    EXPECT_FALSE(isSeenFromOutside());
}

TEST(Space, APilotLooksRoundWhileTheShipIsLaunched) {
    Space room(1);
    room.Board(0, room.Ships(0).front());
    room.RunSeconds(1);
    const auto yaw = [&] {
        auto as = room.As(0);
        return FindComponent<HangarLaunch>()->view->Yaw();
    };
    const float before = yaw();
    for (float x = 800; x <= 830; x += 10) {
        {
            auto as = room.As(0);
            x == 800 ? Input().TouchDown(1, {x, 400}) : Input().TouchMove(1, {x, 400});
        }
        room.Step();
    }
    EXPECT_GT(yaw(), before + 5);
}

TEST(Space, OfTwoWhoBoardAShipAtOnceOneFliesAndNobodyTakesItFromHim) {
    Space room(3);
    const int ship = room.Ships(0)[0];
    room.Board(1, ship);
    room.Board(2, ship);
    room.RunSeconds(4.5);
    const bool first = room.Ship(1, ship)->Active, second = room.Ship(2, ship)->Active;
    EXPECT_NE(first, second);
    for (int player : {1, 2}) {
        auto as = room.As(player);
        EXPECT_EQ(bool(ViewController::Instance()->vehicle), room.Ship(player, ship)->Active);
        EXPECT_EQ(NetPlayer::Instance()->InsideVehicle, room.Ship(player, ship)->Active);
    }
    // The pilot drops out: the host has the ship, and is not in it.
    room.Leave(first ? 1 : 2);
    EXPECT_FALSE(room.Ship(0, ship)->playerIn);
    EXPECT_FALSE(room.Ship(0, ship)->Active);
    EXPECT_TRUE(room.Ship(0, ship)->HasRoom());
}

TEST(Space, MissionsAreTheSameForAllAndGoOnWithoutTheHost) {
    Space room(2);
    const auto ships = room.Ships(0);
    using Phase = MissionsController::Phase;
    const int missions = int(room.Missions(0)._missions.size());
    ASSERT_GE(missions, 3);
    room.FlyOut(1, ships[2]);
    room.Put(1, ships[2], room.NextStart(1));
    for (int player : {0, 1}) {
        EXPECT_TRUE(room.Missions(player).Is(Phase::Fight)) << player;
        EXPECT_EQ(room.Missions(player).EnemiesLeft(), room.Missions(player).EnemiesAtAll());
        ASSERT_GE(room.Enemies(player).size(), 3u) << player;
    }
    room.Kill(0, *room.Enemies(0).front());
    room.RunSeconds(1);
    const int left = room.Missions(0).EnemiesLeft();
    EXPECT_EQ(left, room.Missions(0).EnemiesAtAll() - 1);

    const int late = room.ComeLate();
    EXPECT_TRUE(room.Missions(late).Is(Phase::Fight));
    EXPECT_EQ(room.Missions(late).EnemiesLeft(), left);
    room.Leave(0);
    for (int mission = 0; mission < missions; ++mission) {
        SCOPED_TRACE(mission);
        if (mission > 0) {
            EXPECT_EQ(room.Missions(late).Mission(), mission);
            room.Put(1, ships[2], room.NextStart(1));
        }
        for (int player : {1, late}) EXPECT_TRUE(room.Missions(player).Is(Phase::Fight)) << player;
        for (int round = 0; round < 12 && !room.Enemies(1).empty(); ++round) {
            room.Kill(1, *room.Enemies(1).front());
            room.RunSeconds(0.4);
        }
        room.RunSeconds(0.5);
    }
    for (int player : {1, late}) EXPECT_TRUE(room.Missions(player).Is(Phase::Done)) << player;

    // A while later they begin again, also for players who have just come.
    const int newcomer = room.ComeLate();
    room.Leave(1);
    room.RunSeconds(30);
    const std::vector<int> players{late, newcomer};
    const int ship = room.Ships(late)[0];
    room.FlyOut(newcomer, ship);
    for (int mission = 0; mission < missions; ++mission) {
        SCOPED_TRACE("again " + std::to_string(mission));
        for (int player : players) EXPECT_EQ(room.Missions(player).Mission(), mission) << player;
        room.Put(newcomer, ship, room.NextStart(newcomer));
        for (int player : players) {
            EXPECT_TRUE(room.Missions(player).Is(Phase::Fight)) << player;
            EXPECT_EQ(room.Enemies(player).size(), size_t(room.Missions(player).EnemiesAtAll())) << player;
            EXPECT_GE(room.Enemies(player).size(), 3u) << player;
        }
        room.Kill(late, *room.Enemies(late).front());
        room.RunSeconds(0.4);
        if (mission == 1) {
            const int last = room.ComeLate();
            EXPECT_EQ(room.Missions(last).EnemiesLeft(), room.Missions(last).EnemiesAtAll() - 1);
            EXPECT_EQ(room.Enemies(last).size(), room.Enemies(late).size());
        }
        for (int round = 0; round < 12 && !room.Enemies(late).empty(); ++round) {
            room.Kill(late, *room.Enemies(late).front());
            room.RunSeconds(0.4);
        }
        room.RunSeconds(0.5);
    }
    for (int player : players) EXPECT_TRUE(room.Missions(player).Is(Phase::Done)) << player;
}

TEST(Space, MessagesToThePlayerLieBelowThePanelsOfAMission) {
    Space room(1);
    room.RunSeconds(1);
    auto as = room.As(0);
    const Transform& screen = MainUIManager::Instance()->mainPlayScreen->GetTransform();
    Vector3 message[4], panel[4];
    screen.Find("Message")->GetComponent<CanvasRect>()->GetWorldCorners(message);
    for (const char* name : {"Mission", "EnemiesLeft"}) {
        Transform& each = *screen.FindChildByName(name);
        each.gameObject.SetActive(true);
        each.GetComponentInParent<Canvas>()->Rebuild();
        each.GetComponent<CanvasRect>()->GetWorldCorners(panel);
        EXPECT_LE(message[1].y, panel[0].y) << name;
    }
}

TEST(Space, TheBannerOfAMissionIsGoneWhenAPlayerComesBackToLife) {
    Space room(1);
    const auto ships = room.Ships(0);
    room.FlyOut(0, ships[2]);
    room.Put(0, ships[2], room.NextStart(0));
    const auto shows = [&] {
        auto as = room.As(0);
        return MissionsInterface::Instance()->_missionStatusLabel->gameObject.ActiveInHierarchy();
    };
    EXPECT_TRUE(shows());
    room.GetOut(0);
    {
        auto as = room.As(0);
        NetPlayer::Instance()->Health->DoFallDamage(500);
    }
    room.RunSeconds(4);
    {
        auto as = room.As(0);
        FindComponent<RespawnButton>(true)->Click();
    }
    room.RunSeconds(2);
    EXPECT_TRUE(room.Own(0).IsAlive());
    EXPECT_FALSE(shows());
}

// A friend waits there already.
TEST(Space, AMissionThatBeginsAtOnceAfterTheLastOneIsTheSameForAll) {
    Space room(2);
    const auto ships = room.Ships(0);
    room.FlyOut(0, ships[2]);
    room.Put(0, ships[2], room.NextStart(0));
    room.FlyOut(1, ships[1]);
    room.Put(1, ships[1], room.Missions(1)._missions[1].AreaPoint->Position());
    for (CombatActorBase* enemy : room.Enemies(0)) room.Kill(0, *enemy);
    room.RunSeconds(1.5);
    for (int player : {0, 1}) {
        EXPECT_EQ(room.Missions(player).Mission(), 1) << player;
        EXPECT_TRUE(room.Missions(player).Is(MissionsController::Phase::Fight)) << player;
        EXPECT_GT(room.Missions(player).EnemiesLeft(), 3) << player;
    }
}

TEST(Space, AMissionBeginsAlsoIfTheHostLeavesAtThatMoment) {
    Space room(2);
    const int ship = room.Ships(0).back();
    room.FlyOut(1, ship);
    {
        auto as = room.As(0);
        FindComponent<MissionTargetArea>()->gameObject.SetActive(false);  // as if the host did not see the ship in time
    }
    room.Put(1, ship, room.NextStart(1));
    EXPECT_FALSE(room.Missions(1).Is(MissionsController::Phase::Fight));
    room.Leave(0);
    EXPECT_TRUE(room.Missions(1).Is(MissionsController::Phase::Fight));
}

// Players who come back to life in the hangar have left their ships somewhere else.
TEST(Space, TheHangarGetsNewShipsWhenAllAreGone) {
    Space room(2);
    const auto inHangar = [&](int player) {
        std::vector<int> ships = room.Ships(player);
        std::erase_if(ships, [&](int ship) {
            const Vector3 place = room.Ship(player, ship)->transform.Position();
            return place.WithY(0).Length() > 40 || !room.Ship(player, ship)->HasRoom();
        });
        return ships;
    };
    const size_t all = room.Ships(0).size();
    const auto flyAllAway = [&] {
        for (size_t flown = 0; flown < all; ++flown) {
            const auto left = inHangar(1);
            ASSERT_EQ(left.size(), all - flown);
            room.FlyOut(1, left.front());
            room.Put(1, left.front(), room.Earth() + Vector3(20.0f * float(flown) - 40, 5, 0));
            room.GetOut(1);
            room.Go(1, {0, 0.1f, -20});
        }
        room.RunSeconds(6);
    };
    flyAllAway();
    const int late = room.ComeLate();
    EXPECT_EQ(inHangar(late), inHangar(1));
    room.Leave(0);
    flyAllAway();
    for (int player : {1, late}) EXPECT_EQ(inHangar(player).size(), all) << player;
    EXPECT_LE(room.Ships(late).size(), all + 2) << "each player may go back to one ship";
}

TEST(Space, AnEnemyWhoFallsOffHisPlanetIsDead) {
    Space room(2);
    const int ship = room.Ships(0)[2];
    room.FlyOut(1, ship);
    room.BeginMission(1, ship);
    const int all = room.Missions(0).EnemiesLeft();
    ASSERT_GE(all, 3);
    {
        auto as = room.As(0);
        auto& body = *room.Enemies(0).front()->GetComponent<Body>();
        body.transform.SetPosition(room.Earth() + Vector3(110, 5, 0));
        body.SetKinematic(false);
    }
    room.RunSeconds(6);
    for (int player : {0, 1}) EXPECT_EQ(room.Missions(player).EnemiesLeft(), all - 1) << player;
}

TEST(Space, OnlyShipsFlyAboutFarBelowThePlanets) {
    Space room(2);
    const int ship = room.Ships(1).front();
    int tank = 0;
    {
        auto as = room.As(0);
        tank = ViewOf(FindComponent<Car_Vehicle>()->gameObject)->Id();
        ViewController::Instance()->ActivateCar(*Realtime().FindView(tank)->GetComponent<Car_Vehicle>());
    }
    room.FlyOut(1, ship);
    {
        auto as = room.As(0);
        Realtime().FindView(tank)->transform.SetPosition({0, -200, 430});
    }
    room.Put(1, ship, {100, -275, 430});
    room.RunSeconds(4);
    EXPECT_TRUE(room.Ship(0, ship)->playerIn);
    EXPECT_EQ(room.Ship(1, ship)->Health(), 100);
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        EXPECT_FALSE(Realtime().FindView(tank)) << "the tank has burst for " << player;
        EXPECT_EQ(bl_Extensions::GetDeaths(Realtime().Me()), player == 0 ? 1 : 0);
    }
}

TEST(Space, PlungersStrikeAShipThatHoversAboveThemAndComeDownAgain) {
    Space room(2);
    const int ship = room.Ships(0)[2];
    room.FlyOut(1, ship);
    room.BeginMission(1, ship);
    for (CombatActorBase* enemy : room.Enemies(0))
        if (dynamic_cast<ShooterActor*>(enemy)) room.Kill(0, *enemy);
    const auto plungers = room.Enemies(0);
    const auto height = [&](const CombatActorBase* plunger) {
        return plunger->transform.Position().y - room.Earth().y;
    };
    const auto hoverUntil = [&](float high, const auto& condition) {
        for (int frame = 0; frame < 60 * 20; ++frame) {
            {
                auto as = room.As(1);
                auto* body = room.Ship(1, ship)->GetComponent<Body>();
                body->SetVelocity({});
                body->transform.SetPosition(room.Earth() + Vector3(0, high, 4));
            }
            room.Step();
            if (condition()) return true;
        }
        return false;
    };
    for (const float high : {2.8f, 5.0f}) {
        SCOPED_TRACE(high);
        room.Ship(1, ship)->HealMe();
        EXPECT_TRUE(hoverUntil(high, [&] { return room.Ship(1, ship)->Health() < 100; }));
    }
    CombatActorBase* leaping = nullptr;
    ASSERT_TRUE(hoverUntil(5, [&] {
        for (CombatActorBase* plunger : plungers)
            if (height(plunger) > 4) leaping = plunger;
        return leaping;
    }));
    room.Kill(0, *leaping);
    room.Put(1, ship, {0, 100, 100});
    room.RunSeconds(3);
    EXPECT_TRUE(leaping->dead);
    for (const CombatActorBase* plunger : plungers) EXPECT_LT(height(plunger), 0.5f) << plunger->dead;
    const int left = room.Missions(0).EnemiesLeft();
    room.Ship(1, ship)->HealMe();
    EXPECT_TRUE(hoverUntil(-20, [&] { return room.Missions(0).EnemiesLeft() < left; }))
        << "they hang in the air below the land";
}

TEST(Space, TheLastEnemyOfAMissionFallsBeforeAllEyes) {
    Space room(2);
    const int ship = room.Ships(0)[2];
    room.FlyOut(1, ship);
    room.BeginMission(1, ship);
    const int view = ViewOf(room.Enemies(0).back()->gameObject)->Id();
    for (CombatActorBase* enemy : room.Enemies(0)) room.Kill(0, *enemy);
    room.RunSeconds(1);
    for (int player : {0, 1}) {
        EXPECT_EQ(room.Missions(player).Mission(), 2) << player;
        auto as = room.As(player);
        const NetworkView* dead = Realtime().FindView(view);
        EXPECT_TRUE(dead && dead->gameObject.ActiveInHierarchy()) << player;
    }
    room.Put(1, ship, room.NextStart(1));
    EXPECT_FALSE(room.Enemies(0).empty());
}

TEST(Space, EnemiesOfAMissionLeaveEachOtherToThePlayers) {
    Space room(2);
    const int ship = room.Ships(0)[2];
    room.FlyOut(1, ship);
    for (int mission = 1; mission < int(room.Missions(0)._missions.size()); ++mission) {
        SCOPED_TRACE(mission);
        room.BeginMission(mission, ship);
        room.RunSeconds(12);
        EXPECT_EQ(room.Missions(0).EnemiesLeft(), room.Missions(0).EnemiesAtAll());
    }
}

TEST(Space, GunsAndMissilesOfAShipFellEnemiesForAllAndTheirShotsHurtIt) {
    Space room(2);
    const int lion = room.Ships(0)[0];
    room.FlyOut(1, lion);
    room.Put(1, lion, room.NextStart(1));
    ASSERT_TRUE(room.Missions(1).Is(MissionsController::Phase::Fight));
    const int all = room.Missions(1).EnemiesLeft();
    StartShip_Vehicle& ship = *room.Ship(1, lion);
    const auto aimAtNearest = [&] {
        auto as = room.As(1);
        auto* targets = ship.GetComponent<DraxumCOnline::Orvennic::TargetSelector>();
        targets->SelectNearest();
        ASSERT_TRUE(targets->SelectedTarget());
        const Vector3 way = targets->SelectedTarget()->Position() - ship.MyCamera->transform.Position();
        ship.transform.SetRotation(Quaternion::LookRotation(way) * Quaternion::Euler(4, 0, 0));  // under the crosshair
    };
    aimAtNearest();
    for (int i = 0; i < 8; ++i) {
        {
            auto as = room.As(1);
            ship.Shoot();
        }
        room.RunSeconds(0.15);
    }
    room.RunSeconds(0.5);
    for (int player : {0, 1}) EXPECT_EQ(room.Missions(player).EnemiesLeft(), all - 1) << player;
    aimAtNearest();
    room.RunSeconds(2);  // until the missiles have locked onto the target
    for (int i = 0; i < 3; ++i) {
        {
            auto as = room.As(1);
            ship.FireMissile();
        }
        room.RunSeconds(1.5);
    }
    for (int player : {0, 1}) EXPECT_LE(room.Missions(player).EnemiesLeft(), all - 2) << player;
    room.RunSeconds(10);
    EXPECT_LT(ship.Health(), 100);
    EXPECT_EQ(room.Ship(0, lion)->Health(), ship.Health());
    EXPECT_TRUE(ship.Active) << "whatever has hit it";
}

TEST(Space, MissilesFlyAtTheTargetOfTheirPilotAndNotOfTheLastOne) {
    using namespace DraxumCOnline::Orvennic;
    Space room(2);
    const int lion = room.Ships(0)[0];
    room.FlyOut(1, lion);
    room.Put(1, lion, room.NextStart(1));
    {
        auto as = room.As(1);
        room.Ship(1, lion)->GetComponent<TargetSelector>()->SelectNearest();
    }
    room.RunSeconds(0.5);
    const auto target = [&](int player) {
        auto as = room.As(player);
        return room.Ship(player, lion)->GetComponentInChildren<MissileWeapon>(true)->targetLocker->Target();
    };
    EXPECT_TRUE(target(0)) << "the copies of the missiles know it";
    room.GetOut(1);
    room.Board(0, lion);
    room.RunSeconds(1);
    ASSERT_TRUE(room.Ship(0, lion)->Active);
    EXPECT_FALSE(target(0));
}

TEST(Space, EachShipFellsWhoIsInItsCrosshair) {
    for (const int kind : {1, 2, 3}) {
        Space room(1);
        auto as = room.As(0);
        const auto ships = room.Ships(0);
        const auto isOfKind = [&](int view) {
            return room.Ship(0, view)->Name().starts_with("SpaceShip_" + std::to_string(kind));
        };
        const int view = *std::ranges::find_if(ships, isOfKind);
        room.FlyOut(0, view);
        room.Put(0, view, room.NextStart(0));
        StartShip_Vehicle& ship = *room.Ship(0, view);
        for (const float distance : {40.0f, 80.0f, 160.0f}) {
            SCOPED_TRACE(std::to_string(kind) + " at " + std::to_string(int(distance)) + " m");
            ASSERT_FALSE(room.Enemies(0).empty());
            const Ref<CombatActorBase> foe(room.Enemies(0).front());
            const auto& body = *ship.GetComponent<Body>();
            const Pose place{body.transform.Position(), body.transform.Rotation()};
            for (int frame = 0; frame < 240 && foe && !foe->dead; ++frame) {
                ship.transform.SetPose(place.position, place.rotation);
                ship.HealMe();
                const auto& crosshair = FlyGameController::Instance()->crosshair->transform;
                const Vector3 point = ship.MyCamera->ScreenPointToRay(Vector2(crosshair.Position())).At(distance);
                foe->transform.SetPosition(foe->transform.Position() + point -
                                           DraxumCOnline::Orvennic::MiddleOf(foe->transform));
                if (frame % 8 == 4) ship.Shoot();
                room.Step();
            }
            EXPECT_TRUE(!foe || foe->dead);
        }
    }
}

TEST(Space, MissilesLeaveAheadOfTheFastestShipForAll) {
    using DraxumCOnline::Orvennic::Missile;
    Space room(2);
    const int lion = room.Ships(0)[0];
    room.FlyOut(1, lion);
    {
        auto as = room.As(1);
        FlyGameController::Instance()->nitro = true;
    }
    room.RunSeconds(3);
    {
        auto as = room.As(1);
        room.Ship(1, lion)->FireMissile();
    }
    for (const double seconds : {0.3, 1.0, 1.0}) {
        room.RunSeconds(seconds);
        std::vector<Vector3> places[2];
        for (const int player : {0, 1}) {
            auto as = room.As(player);
            const Transform& ship = room.Ship(player, lion)->transform;
            for (const Missile* missile : FindComponents<Missile>()) {
                const Vector3 place = missile->transform.Position();
                places[player].push_back(place);
                EXPECT_GT(ship.InverseTransformPoint(place).z, 10) << player;
            }
        }
        ASSERT_FALSE(places[0].empty());
        ASSERT_EQ(places[0].size(), places[1].size());
        for (size_t i = 0; i < places[0].size(); ++i) EXPECT_LT(Vector3::Distance(places[0][i], places[1][i]), 12);
    }
}

TEST(Space, APilotMendsHisShipAndWhoComesLateKnowsHowItIs) {
    Space room(2);
    const int lion = room.Ships(0)[0];
    room.FlyOut(1, lion);
    {
        auto as = room.As(1);
        room.Ship(1, lion)->TakeHit({.amount = 30, .by = room.Own(1)});
    }
    const int late = room.ComeLate();
    for (int player : {0, 1, late}) EXPECT_EQ(room.Ship(player, lion)->Health(), 70) << player;
    {
        auto as = room.As(1);
        GameObject& button = *FindComponent<ShipScreen>()->healButton;
        ASSERT_TRUE(button.ActiveInHierarchy());
        button.GetComponent<Button>()->OnClick();
    }
    room.RunSeconds(0.5);
    for (int player : {0, 1, late}) EXPECT_EQ(room.Ship(player, lion)->Health(), 100) << player;
    auto as = room.As(1);
    EXPECT_FALSE(FindComponent<ShipScreen>()->healButton->ActiveSelf());
}

TEST(Space, BoostersAreForWhoFliesIntoThemAndEnemiesDoNotSeeTheInvisible) {
    Space room(2);
    const auto ships = room.Ships(0);
    room.FlyOut(1, ships[2]);
    const auto collect = [&](MissionLoot::Type type) {
        Vector3 place;
        {
            auto as = room.As(1);
            for (const auto* loot : FindComponents<MissionLoot>())
                if (loot->_type == type) place = loot->transform.Position();
        }
        const int flown = room.Ships(1).back();
        room.Put(1, room.Ship(1, ships[2]) ? ships[2] : flown, place);
    };
    const auto boosters = [&](int player) -> ShipBoosters& {
        auto as = room.As(player);
        return *ShipBoosters::Instance();
    };
    const auto count = [&](int player) {
        auto as = room.As(player);
        return std::ranges::count_if(FindComponents<MissionLoot>(),
                                     [](const MissionLoot* loot) { return loot->GetComponent<Collider>()->Enabled(); });
    };
    const auto all = count(0);
    collect(MissionLoot::Type::Speed);
    collect(MissionLoot::Type::Invisibility);
    EXPECT_TRUE(boosters(1).BoosterSpeedActive() && boosters(1).BoosterInvisibilityActive());
    EXPECT_FALSE(boosters(0).BoosterSpeedActive() || boosters(0).BoosterInvisibilityActive());
    EXPECT_EQ(count(0), all - 2) << "they are gone for all";
    EXPECT_EQ(count(room.ComeLate()), all - 2) << "also for who comes late";
    {
        auto as = room.As(0);
        EXPECT_TRUE(ShipBoosters::Hides(*NetPlayer::Of(2)));
        EXPECT_FALSE(ShipBoosters::Hides(*NetPlayer::Of(1)));
    }
    // A better ship takes the place of the player's own one.
    collect(MissionLoot::Type::Ship);
    room.RunSeconds(1);
    EXPECT_FALSE(room.Ship(0, ships[2])) << "for all";
    EXPECT_EQ(room.Ships(0).size(), ships.size());
    {
        auto as = room.As(1);
        StartShip_Vehicle* flown = StartShip_Vehicle::Flown();
        ASSERT_TRUE(flown);
        EXPECT_TRUE(flown->Name().starts_with("SpaceShip_3"));
    }
    EXPECT_EQ(count(0), all - 3);
    room.BeginMission(1, room.Ships(1).back());
    for (int player : {0, 1, 2}) EXPECT_EQ(count(player), all) << "for the next mission they are back";
}

TEST(Space, WhoLandsOnAPlanetWakesItAndWalksAbout) {
    Space room(2);
    const int ship = room.Ships(0)[2];
    const auto earth = [&](int player) -> Planet& {
        auto as = room.As(player);
        Planet* nearest = nullptr;
        for (Planet* planet : FindComponents<Planet>())
            if (!nearest || planet->transform.Position().y < nearest->transform.Position().y) nearest = planet;
        return *nearest;
    };
    room.FlyOut(1, ship);
    for (int player : {0, 1}) EXPECT_FALSE(earth(player).PlayerInside());
    const auto exitWorks = [&] {
        auto as = room.As(1);
        const auto& craft = *ViewController::Instance()->flyView;
        return craft.GetComponentInChildren<VehicleExitButton>()->GetComponent<Button>()->IsInteractable();
    };
    EXPECT_FALSE(exitWorks()) << "he would fall through space";
    const Vector3 ground = earth(1).transform.Position() + Vector3(0, 0.4f, -8);
    room.Put(1, ship, ground);
    EXPECT_TRUE(exitWorks());
    for (int player : {0, 1}) EXPECT_TRUE(earth(player).PlayerInside()) << player;
    room.GetOut(1);
    room.RunSeconds(1);
    EXPECT_NEAR(room.Own(1).transform.Position().y, earth(1).transform.Position().y, 1) << "he stands on it";
    for (int player : {0, 1}) EXPECT_TRUE(earth(player).PlayerInside()) << player;
    {
        auto as = room.As(1);
        ViewController::Instance()->ActivateCar(*FindComponent<Car_Vehicle>());
    }
    room.RunSeconds(1);
    for (int player : {0, 1}) EXPECT_TRUE(earth(player).PlayerInside()) << "he drives about, sees " << player;
    room.GetOut(1);
    room.FlyOut(1, ship);
    EXPECT_TRUE(room.Ship(1, ship)->Active);
    room.Put(1, ship, {0, 100, 100});
    for (int player : {0, 1}) EXPECT_FALSE(earth(player).PlayerInside()) << player;
}

TEST(Space, EnemiesOfAPlanetFightWhoMansItsGun) {
    Space room(2);
    const int ship = room.Ships(0)[2];
    room.FlyOut(1, ship);
    room.BeginMission(1, ship);
    room.Put(1, ship, {0, 100, 100});
    auto& gun = room.First<Turret_Vehicle>(0, room.Earth());
    room.Go(0, gun.transform.TransformPoint({0, 0.3f, -3}));
    {
        auto as = room.As(0);
        ViewController::Instance()->ActivateCar(gun);
        ASSERT_EQ(ViewController::Instance()->vehicle, &gun);
    }
    room.RunSeconds(12);
    auto as = room.As(0);
    const NetPlayer* gunner = NetPlayer::Instance();
    EXPECT_TRUE(!gunner || gunner->Health->GetHealth() < 100);
}

TEST(Space, WhoWalksOnAPlanetIsLeftAloneByTheFlyersOfOpenSpace) {
    Space room(1);
    const int ship = room.Ships(0)[2];
    room.FlyOut(0, ship);
    room.Put(0, ship, room.NextStart(0));
    ASSERT_FALSE(room.Enemies(0).empty());
    room.Put(0, ship, room.Earth() + Vector3(0, 0.4f, -8));
    room.GetOut(0);
    room.RunSeconds(45);
    auto as = room.As(0);
    const NetPlayer* visitor = NetPlayer::Of(1);
    EXPECT_TRUE(visitor && visitor->IsAlive());
}

// Nitro is spent and comes back for all, whoever flies next.
TEST(Space, NitroComesBackWhileTheShipIsParked) {
    Space room(2);
    const int lion = room.Ships(0)[0];
    const auto hold = [&](bool on) {
        auto as = room.As(1);
        on ? Input().Press(Key::LeftShift) : Input().Release(Key::LeftShift);
    };
    room.FlyOut(1, lion);
    hold(true);
    room.RunSeconds(5.5);
    hold(false);
    room.RunSeconds(0.5);
    for (int player : {0, 1}) EXPECT_LT(room.Ship(player, lion)->Nitro, 0.1f) << player;
    room.GetOut(1);
    room.RunSeconds(20);
    for (int player : {0, 1}) EXPECT_EQ(room.Ship(player, lion)->Nitro, 1) << player;
}

// The player must be able to board his ship again.
TEST(Space, AShipWithoutAPilotComesDownToTheLandBelowIt) {
    Space room(2);
    const auto ships = room.Ships(0);
    const auto place = [&](int ship) { return room.Ship(0, ship)->transform.Position(); };
    const Vector3 land = room.Earth(), space(0, 100, 100);
    room.FlyOut(1, ships[0]);
    room.Put(1, ships[0], space);
    room.GetOut(1);
    room.FlyOut(1, ships[2]);
    room.Put(1, ships[2], land + Vector3(0, 30, -8));
    room.GetOut(1);
    room.FlyOut(1, ships[1]);
    room.Put(1, ships[1], land + Vector3(0, 30, 8));
    room.Leave(1);
    room.RunSeconds(16);
    EXPECT_LT((place(ships[0]) - space).Length(), 3) << "there is nothing below it";
    for (const int ship : {ships[1], ships[2]}) {
        EXPECT_LT(place(ship).y, land.y + 5);
        EXPECT_GT(room.Ship(0, ship)->transform.Up().y, 0.9f);
    }
}

TEST(Space, LootComesBackAndIsNeverMoreThanItsNumber) {
    Space room(2);
    const auto area = [&](int player) -> LootArea& {
        auto as = room.As(player);
        return *GameObject::Find("Map/LootArea_Earth")->GetComponent<LootArea>();
    };
    const auto lying = [&](int player) {
        auto as = room.As(player);
        return area(player).Lying();
    };
    room.RunSeconds(4);
    const int all = area(0)._count;
    for (int player : {0, 1}) EXPECT_EQ(lying(player), all) << player;
    const auto take = [&] {
        Vector3 place;
        {
            auto as = room.As(1);
            for (const auto* loot : FindComponents<LootHolder>())
                if (Vector3::Distance(loot->transform.Position(), area(1).transform.Position()) < 60)
                    place = loot->transform.Position();
            NetPlayer::Instance()->MoveTo(place);
        }
        room.RunSeconds(0.3);
    };
    take();
    room.RunSeconds(2);
    EXPECT_EQ(lying(0), all);
    room.Leave(0);
    take();
    EXPECT_LE(lying(1), all);
    room.RunSeconds(3);
    EXPECT_EQ(lying(1), all);
}

TEST(Loot, LiesWherePlayersCanWalk) {
    MapRoom room("BearsConstruct", 1);
    for (int round = 0; round < 4; ++round) {
        room.RunSeconds(1);
        auto as = room.As(0);
        const auto lying = FindComponents<LootHolder>();
        EXPECT_EQ(lying.size(), 8u);
        for (LootHolder* loot : lying) {
            const Vector3 place = loot->transform.Position();
            EXPECT_TRUE(Navigation().CanReach(NetPlayer::Instance()->transform.Position(), place))
                << place.x << ", " << place.y << ", " << place.z;
            Remove(loot->gameObject);
        }
    }
}

TEST(Loot, HasNineKindsThatModesMayRefuse) {
    TestWorld world;
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    const auto allowed = [](GameMode mode, LootType kind) {
        NetCore::LastSelectedRoom().Mode = mode;
        return ModeRules::Current().HasLoot(kind);
    };
    const auto kinds = AllLoot();
    EXPECT_EQ(kinds.size(), 9u);
    for (const LootType kind : kinds) {
        const std::string name(NameOf(kind));
        const auto* original = Resources().Load<GameObject>("Network/Prefabs/Loot/Loot_" + name);
        ASSERT_TRUE(original) << name;
        EXPECT_EQ(original->GetComponent<LootHolder>()->Type(), kind);
        EXPECT_TRUE(original->GetTransform().Find("Thing")->GetComponentInChildren<MeshRenderer>(true)) << name;
        EXPECT_TRUE(allowed(GameMode::KelvaryMod, kind)) << name;
        EXPECT_FALSE(allowed(GameMode::BuildBattle, kind)) << name;
        EXPECT_EQ(allowed(GameMode::KillOrDie, kind), kind != LootType::Jetpack) << name;
    }
    EXPECT_FALSE(Resources().Load<GameObject>("Network/Prefabs/Loot/Loot_None"));
}

}  // namespace
}  // namespace game::TarnwickOnline
