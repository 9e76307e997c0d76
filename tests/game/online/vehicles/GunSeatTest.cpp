/*
 * Checks the seat of a gunner in a vehicle: who can turn and fire the gun, how the others see it,
 * and whom the shots hurt. One player gets in first to drive, and the next one gets the gun.
 * Car_Turret is active in the gunner's own world, and its turns and shots reach other worlds as
 * named messages such as FireTurretSync, which some tests send themselves. Results are mostly read
 * in the worlds of several players, since these must agree.
 */
#include "engine/physics/BoxCollider.h"
#include "engine/platform/Platform.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "game/online/vehicles/TankRoom.h"
#include "online/vehicles/Car_Turret.h"
#include "vehicles/CarController.h"
#include "weapons/Bullet.h"

#include <gtest/gtest.h>

namespace game {
namespace {

using Trundor::CarController;

class GunSeats : public testing::TestWithParam<GameObjectType> {};

// The host drives, and the second player to get in shoots. Then the host leaves, and another player comes late.
TEST_P(GunSeats, OneDrivesAndOneShootsAndTheOthersGoOnWithoutTheDriver) {
    TankRoom room(4);
    const int car = room.PutType(2, GetParam(), {-14, 0.3f, 12});
    // The order counts: the first to get in gets seat 0 and the second seat 1. Seated gives the
    // player's id, which is his index here plus 1, and -1 for an empty seat.
    for (const int player : {0, 1}) room.GetIn(player, car);
    for (int player = 0; player < 4; ++player) {
        const auto seated = room.Seated(player, car);
        EXPECT_EQ(seated.at(0), 1) << player;
        EXPECT_EQ(seated.at(1), 2) << player;
    }
    const size_t seats = room.Seated(0, car).size();
    if (seats == 2) {
        room.GetIn(3, car);
        EXPECT_FALSE(room.Sits(3)) << "there is no seat for him";
    }
    ASSERT_TRUE(room.Sits(1));

    // The gunner turns the gun to the left and fires. All see both, and nobody else can do it.
    Car_Turret& gun = *room.Find<Car_Turret>(1, car);
    EXPECT_TRUE(gun.Active);
    EXPECT_FALSE(room.Find<Car_Turret>(0, car)->Active);
    const auto turned = [&](int player) {
        auto as = room.As(player);
        return room.Find<Car_Turret>(player, car)->_gunRoot->LocalEulerAngles().y;
    };
    room.Drag(1, {-30, 0}, 10);
    room.RunSeconds(1.4);
    // Angles run from 0 to 360, so 30 degrees to the left reads as 330. The limits ask for a turn
    // of more than 15 degrees.
    const float left = turned(1);
    EXPECT_GT(left, 180);
    EXPECT_LT(left, 345);
    for (const int player : {0, 2, 3}) EXPECT_NEAR(turned(player), left, 1) << player;
    const auto shots = [&](int player) {
        auto as = room.As(player);
        return std::ranges::count_if(FindComponents<Bullet>(),
                                     [](auto* shot) { return shot->gameObject.ActiveSelf(); });
    };
    room.HoldTrigger(1, true);
    room.RunSeconds(0.3);
    for (int player = 0; player < 4; ++player) EXPECT_GT(shots(player), 0) << player;
    room.HoldTrigger(1, false);
    // Long enough for the gunner's bullets to be gone, so that a bullet counted later would be the
    // stranger's.
    room.RunSeconds(6);
    {
        auto as = room.As(3);
        // Player 3 doesn't sit at the gun, yet sends the three messages that its gunner would
        // send. The other worlds must ignore them: no bullet, no turn, and the gun stays active.
        auto* stranger = room.Find<Car_Turret>(3, car);
        CustomGameplayTools::InvokeActionForAllGameTypes("FireTurretSync", stranger, {Vector3(0, 0, 50), 0},
                                                         Target::Others);
        CustomGameplayTools::InvokeActionForAllGameTypes("SyncRotateGun", stranger, {Quaternion(), Quaternion()},
                                                         Target::Others);
        const int gunner = room.Find(3, car)->Seats->_seats[1].PlayerId;
        CustomGameplayTools::InvokeActionForAllGameTypes("DeactivateCarTurret", stranger, {gunner}, Target::Others);
    }
    room.RunSeconds(1);
    EXPECT_EQ(shots(2), 0);
    EXPECT_NEAR(turned(2), left, 1);
    EXPECT_TRUE(gun.Active) << "he goes on";

    {
        auto as = room.As(0);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(2);
    const int late = room.ComeLate();
    room.RunSeconds(1.5);
    for (const int player : {1, 2, 3, late}) {
        // The driver's seat is freed by his leaving, while the gunner keeps his, also for the one
        // who has come late and never saw him get in.
        EXPECT_EQ(room.Seated(player, car).at(0), -1) << player;
        EXPECT_EQ(room.Seated(player, car).at(1), 2) << player;
    }
    EXPECT_TRUE(room.Sits(1));
    EXPECT_TRUE(gun.Active);
    room.GetIn(3, car);
    EXPECT_TRUE(room.Find(3, car)->Active) << "somebody else drives on";
    room.GetOut(1);
    EXPECT_FALSE(gun.Active);
    for (const int player : {2, late}) EXPECT_EQ(room.Seated(player, car).at(1), -1) << player;
}

INSTANTIATE_TEST_SUITE_P(Vehicles, GunSeats,
                         testing::Values(GameObjectType::CarTruck, GameObjectType::Buggy, GameObjectType::Bradley),
                         [](const auto& test) { return std::string(NameOf(test.param)); });

TEST(GunSeat, TheThumbThatFiresOnAPhoneAlsoTurnsTheGun) {
    TankRoom room(1);
    const int car = room.PutType(0, GameObjectType::CarTruck, {-14, 0.3f, 12});
    const int gunner = room.ComeLate([] { Platform().device.kind = DeviceKind::Phone; });
    room.RunSeconds(2);
    for (const int player : {0, gunner}) room.GetIn(player, car);
    auto as = room.As(gunner);
    const Transform& gun = *room.Find<Car_Turret>(gunner, car)->_gunRoot;
    auto thumb = FindTapPoint("TankShootButton");
    ASSERT_TRUE(thumb);
    Input().TouchDown(1, *thumb);
    for (int i = 0; i < 20; ++i) {
        room.Step();
        // The same finger stays on the button and moves 6 to the left per step, 120 in all, so
        // firing and turning come from one touch.
        thumb->x -= 6;
        Input().TouchMove(1, *thumb);
    }
    EXPECT_TRUE(FindComponent<Bullet>());
    EXPECT_LT(gun.LocalEulerAngles().y, 355);
    EXPECT_GT(gun.LocalEulerAngles().y, 270) << "to the left";
}

TEST(GunSeat, WhoeverIsShotFromItFallsOnceAndTheGunnerHasTheKill) {
    TankRoom room(3);
    const int car = room.PutType(0, GameObjectType::CarTruck, {-12, 0.3f, -14});
    for (const int player : {0, 1}) room.GetIn(player, car);
    room.RunSeconds(5);  // until the players can be hurt
    const Vector3 victim = room.Own(2).transform.Position() + Vector3::Up;
    for (int shot = 0; shot < 12 && room.Deaths(2) == 0; ++shot) {
        {
            auto as = room.As(1);
            auto* gun = room.Find<Car_Turret>(1, car);
            CustomGameplayTools::InvokeActionForAllGameTypes("FireTurretSync", gun, {victim, 0},
                                                             Target::All.ViaServer());
        }
        room.RunSeconds(0.5);
        // The shot is sent to all three worlds. If each of them took health away, the first bullet
        // would count three times. Later shots may bring him below 60, so this is checked once.
        if (shot > 0) continue;
        EXPECT_GE(room.Own(2).Health->GetHealth(), 60) << "one bullet hurts once";
    }
    EXPECT_EQ(room.Deaths(2), 1);
    room.RunSeconds(1);
    for (const int by : {0, 1, 2}) {
        EXPECT_EQ(room.Kills(1, by), 1) << by;
        EXPECT_EQ(room.Kills(0, by), 0) << by;
    }
}

// The friend stands on a roof, with only the sky behind him.
TEST(GunSeat, HitsAFriendWhoStandsAgainstTheSky) {
    TankRoom room(3);
    const int car = room.PutType(0, GameObjectType::CarTruck, {-12, 0.3f, -16});
    for (const int player : {0, 1}) room.GetIn(player, car);
    room.Drag(1, {0, 30}, 10);
    Vector3 chest;
    {
        auto as = room.As(1);
        const Vector2 crosshair(ViewController::Instance()->tankCrosshair->GetTransform().Position());
        const Ray sight = room.Find<Car_Turret>(1, car)->MyCamera->ScreenPointToRay(crosshair);
        // A ray that rises by more than 0.1 per unit is over 2.5 units up at a distance of 25,
        // which leaves room for a roof in the air.
        ASSERT_GT(sight.direction.y, 0.1f);
        chest = sight.origin + sight.direction * 25;
    }
    // A body that stands 1.2 units below the point aimed at has its chest there.
    const Vector3 roof = chest + Vector3::Down * 1.2f;
    for (int player = 0; player < 3; ++player) {
        // Made by hand in each world, as nothing here passes it on to the others. The box is 0.5
        // thick with its centre 0.25 below the roof's height, so its top is at that height.
        auto as = room.As(player);
        GameObject& floor = GameObject::Create("Roof");
        floor.GetTransform().SetPosition(roof + Vector3::Down * 0.25f);
        floor.AddComponent<BoxCollider>().SetSize({3, 0.5f, 3});
    }
    {
        auto as = room.As(2);
        room.Own(2).MoveTo(roof + Vector3::Up * 0.1f);
    }
    room.RunSeconds(5);  // until the players can be hurt
    const double healthy = room.Own(2).Health->GetHealth();
    room.HoldTrigger(1, true);
    room.RunSeconds(0.3);
    room.HoldTrigger(1, false);
    room.RunSeconds(1);
    EXPECT_LT(room.Own(2).Health->GetHealth(), healthy);
}

}  // namespace
}  // namespace game
