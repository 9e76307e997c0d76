#include "engine/audio/AudioSource.h"
#include "game/online/vehicles/TankRoom.h"
#include "online/vehicles/Car_Vehicle.h"
#include "online/vehicles/Tank_Turret.h"
#include "online/vehicles/guns/Projectile.h"
#include "online/vehicles/guns/WeaponUnit.h"

#include <gtest/gtest.h>

namespace game {
namespace {

using DraxumCOnline::Orvennic::Projectile;
using TarnwickOnline::Car_Vehicle;

constexpr const char *tankTemplate = "Prefabs/Vehicles/OnlineTank", *carTemplate = "Prefabs/Vehicles/OnlineCar";

int ShellsInFlight(TankRoom& room, int player) {
    auto as = room.As(player);
    return int(
        std::ranges::count_if(FindComponents<Projectile>(), [](auto* shot) { return shot->gameObject.ActiveSelf(); }));
}

TEST(OnlineTank, DrivesForAllAndStandsRightForWhoComesLate) {
    for (const char* name : {tankTemplate, carTemplate}) {
        SCOPED_TRACE(name);
        TankRoom room(3);
        const int tank = room.Put(0, name, {-20, 0.2f, -20});
        room.GetIn(1, tank);
        room.GetIn(2, tank);
        EXPECT_EQ(room.Seated(0, tank), (std::vector{2, 3}));
        room.GetIn(0, tank);
        EXPECT_FALSE(room.Sits(0));
        const auto place = [&](int player) {
            auto as = room.As(player);
            return room.Find(player, tank)->TargetTransform().Position();
        };
        room.Hold(1, Key::W, true);
        float apart = 0;
        for (int i = 0; i < 4 * 60; ++i) {
            room.Step();
            for (const int player : {0, 2}) apart = std::max(apart, Vector3::Distance(place(player), place(1)));
        }
        const auto pitch = [&](int player) {  // pitch of the engine's sound
            auto as = room.As(player);
            return dynamic_cast<Component*>(room.Find(player, tank))->GetComponent<AudioSource>()->pitch;
        };
        for (const int player : {0, 2}) EXPECT_NEAR(pitch(player), pitch(1), 0.1f) << player;
        EXPECT_NE(pitch(0), 1);
        room.Hold(1, Key::W, false);
        EXPECT_GT(place(1).z, -14);
        EXPECT_LT(apart, 1.5f);
        EXPECT_LT(std::abs(place(1).y), 0.6f) << "on its wheels";
        room.GetOut(1);
        room.RunSeconds(4);
        const int late = room.ComeLate();
        room.RunSeconds(2);
        EXPECT_LT(Vector3::Distance(place(late), place(1)), 0.3f);
        EXPECT_EQ(room.Seated(late, tank), (std::vector{-1, 3}));
    }
}

// The first player in a tank drives it and fires. His shell lands beside another tank with two players in it.
TEST(OnlineTank, BurstsOnceWithThoseInItAndWhoShotHasTheKills) {
    TankRoom room(4);
    const int mine = room.Put(0, tankTemplate, {-20, 0.2f, -20});
    const int other = room.Put(3, tankTemplate, {-20, 0.2f, 8}, 90);
    room.GetIn(1, mine);
    room.GetIn(2, other);
    room.GetIn(3, other);
    room.RunSeconds(5);  // until the players can be hurt
    int most[4] = {};
    room.HoldTrigger(1, true);
    for (int i = 0; i < 120; ++i) {
        room.Step();
        for (int player = 0; player < 4; ++player) most[player] = std::max(most[player], ShellsInFlight(room, player));
    }
    room.HoldTrigger(1, false);
    room.RunSeconds(1);
    for (int player = 0; player < 4; ++player) {
        EXPECT_EQ(most[player], 1) << player;
        EXPECT_EQ(room.Find(player, other), nullptr) << "gone for " << player;
        EXPECT_NE(room.Find(player, mine), nullptr) << player;
    }
    for (const int player : {2, 3}) {
        EXPECT_FALSE(room.Sits(player));
        EXPECT_EQ(room.Deaths(player), 1) << player;
    }
    EXPECT_EQ(room.Kills(1, 0), 2);
    EXPECT_EQ(room.Kills(0, 0), 0);
    const int late = room.ComeLate();
    EXPECT_EQ(room.Find(late, other), nullptr);
    EXPECT_FLOAT_EQ(room.Find(late, mine)->Health(), 100);
}

TEST(OnlineTank, BurstsWithItsDriverWhenTwoFriendsFireAtItWithRifles) {
    TankRoom room(4);
    const int tank = room.Put(0, tankTemplate, {-20, 0.2f, -20});
    room.GetIn(2, tank);
    room.RunSeconds(5);  // until the players can be hurt
    for (int shots = 0; shots < 30 && room.Find(1, tank); ++shots) {
        for (const int shooter : {1, 3}) {
            auto* target = room.Find<Car_Vehicle>(shooter, tank);
            auto as = room.As(shooter);
            if (target) target->TakeHit({.amount = 5, .by = Ref<Component>(room.Own(shooter))});
        }
        room.RunSeconds(0.1);
    }
    room.RunSeconds(1);
    EXPECT_EQ(room.Find(0, tank), nullptr);
    EXPECT_EQ(room.Deaths(2), 1);
    EXPECT_EQ(room.Kills(1, 0) + room.Kills(3, 0), 1);
}

// On a slow line the car that has exploded is gone before the tank is known to burst.
TEST(OnlineTank, BurstsWithItsDriverBesideAKamikazeCar) {
    TankRoom room(3);
    for (int player = 0; player < 3; ++player) room.SetLine(player, 0.05);
    const int tank = room.Put(0, tankTemplate, {-20, 0.2f, -20});
    room.GetIn(2, tank);
    const int car = room.PutType(1, GameObjectType::CarKamikadze, {-16.5f, 0.2f, -20});
    room.GetIn(1, car);
    room.RunSeconds(5);  // until the players can be hurt
    {
        auto as = room.As(1);
        ViewController::Instance()->ExplodeCarKamikadze();
    }
    room.RunSeconds(4);
    EXPECT_EQ(room.Find(0, tank), nullptr);
    EXPECT_EQ(room.Deaths(2), 1);
    EXPECT_EQ(room.Kills(1, 0), 1);
}

TEST(OnlineTank, ItsDriverHasACrosshairAndTheDriverOfACarWithoutAGunHasNone) {
    TankRoom room(1);
    for (const char* name : {tankTemplate, carTemplate}) {
        room.GetIn(0, room.Put(0, name, {-20, 0.2f, -20}));
        ASSERT_TRUE(room.Sits(0));
        {
            auto as = room.As(0);
            EXPECT_EQ(ViewController::Instance()->tankCrosshair->ActiveSelf(), name == tankTemplate) << name;
        }
        room.GetOut(0);
    }
}

TEST(OnlineTank, TurnsWithItsTurretWhenNobodyDrives) {
    TankRoom room(2);
    const int tank = room.Put(0, tankTemplate, {-20, 0.2f, -20});
    {
        auto as = room.As(0);
        room.Find(0, tank)->TargetTransform().SetRotation(Quaternion::Euler(0, 60, 0));
    }
    room.RunSeconds(2);
    for (const int player : {0, 1}) {
        const auto* turret = room.Find<TarnwickOnline::Tank_Turret>(player, tank);
        auto as = room.As(player);
        EXPECT_NEAR(turret->transform.EulerAngles().y, 60, 2) << player;
    }
}

TEST(OnlineTank, StrangersNeitherFireItNorThrowItsDriverOut) {
    TankRoom room(3);
    const int tank = room.Put(0, tankTemplate, {-20, 0.2f, -20});
    room.GetIn(1, tank);
    {
        auto as = room.As(2);
        auto* barrel = room.Find<DraxumCOnline::Orvennic::WeaponUnit>(2, tank);
        auto* view = barrel->GetComponent<NetworkView>();
        view->Call("FireOnClients", Target::Others, Vector3(0, 2, 0), Quaternion(), Realtime().ServerTime(), -1);
        CustomGameplayTools::InvokeActionForAllGameTypes("ActivateCharacterForSpecificClient",
                                                         ViewController::Instance(), {2}, Target::Others);
        Realtime().FindView(tank)->Call("Damage", Target::All, 30.0f, room.Own(1).ViewId());
    }
    room.Settle();
    EXPECT_EQ(ShellsInFlight(room, 0), 0);
    EXPECT_TRUE(room.Sits(1));
    for (int player = 0; player < 3; ++player) EXPECT_FLOAT_EQ(room.Find(player, tank)->Health(), 70) << player;

    // The driver may fire. A time long ago counts as a second ago, and nonsense is ignored.
    {
        auto as = room.As(1);
        auto* view = room.Find<DraxumCOnline::Orvennic::WeaponUnit>(1, tank)->GetComponent<NetworkView>();
        view->Call("FireOnClients", Target::Others, Vector3(0, 2, 0), Quaternion(), Realtime().ServerTime() - 100, -1);
        view->Call("FireOnClients", Target::Others, Vector3(NAN, 2, 0), Quaternion(), Realtime().ServerTime(), -1);
        view->Call("FireOnClients", Target::Others, Vector3(0, 2, 0), Quaternion(), double(INFINITY), -1);
    }
    ASSERT_TRUE(room.RunUntil([&] { return ShellsInFlight(room, 0) > 0; }, 1));
    EXPECT_EQ(ShellsInFlight(room, 0), 1);
    auto as = room.As(0);
    EXPECT_LT(FindComponent<Projectile>()->transform.Position().z, 130);
}

TEST(OnlineTank, ItsShellHurtsWhoStandsBesideADeadPlayer) {
    TankRoom room(4);
    const int tank = room.Put(0, tankTemplate, {-20, 0.2f, -20});
    room.GetIn(1, tank);
    for (const int player : {2, 3}) {
        auto as = room.As(player);
        room.Own(player).MoveTo({player == 2 ? -20.0f : -14.0f, 0.1f, 5});
    }
    room.RunSeconds(6);  // until the players can be hurt
    {
        auto as = room.As(2);
        room.Own(2).Health->DoFallDamage(500);
    }
    room.RunSeconds(1);
    {
        auto as = room.As(1);
        auto* barrel = room.Find<DraxumCOnline::Orvennic::WeaponUnit>(1, tank);
        barrel->Aim({-20, 0.2f, 5});
        barrel->TriggerOnce();
    }
    room.RunSeconds(1);
    EXPECT_EQ(room.Deaths(3), 1);
    EXPECT_EQ(room.Kills(1, 0), 1);
}

}  // namespace
}  // namespace game
