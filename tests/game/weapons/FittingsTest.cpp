#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "game/weapons/PlayerScene.h"
#include "player/Character.h"
#include "player/MiniGunRotator.h"
#include "weapons/Weapon.h"
#include "weapons/attachments/WeaponAttachmentManager.h"

using namespace engine;
using namespace game::Ombrevo::Kestrune;

TEST(Weapons, TheLaserKeySwitchesABeamThatEndsAtTheWall) {
    PlayerScene scene;
    Weapon& rifle = scene.Take(WeaponType::AssaultRifle1);
    auto* laser = dynamic_cast<Laser*>(rifle.GetAttachmentManager()->GetEquippedLaser());
    ASSERT_TRUE(laser);
    const Transform& line = *laser->laserTransform;
    EXPECT_FALSE(line.gameObject.ActiveInHierarchy());
    const auto press = [&] {
        Input().Press(Key::T);
        scene.RunFrames(2);
        Input().Release(Key::T);
        scene.RunFrames(2);
    };
    press();
    EXPECT_TRUE(line.gameObject.ActiveInHierarchy());
    scene.AddWall(line.Position() + line.Forward().WithY(0).Normalized() * 8, {20, 20, 0.1f});
    scene.RunFrames(3);
    EXPECT_NEAR(line.LossyScale().z, 40, 2.5f);
    press();
    EXPECT_FALSE(line.gameObject.ActiveInHierarchy());
}

TEST(Weapons, ALaserIsSeenAgainAfterTheWeaponWasChangedOnTheRun) {
    PlayerScene scene;
    Weapon& rifle = scene.Take(WeaponType::AssaultRifle1);
    auto* laser = dynamic_cast<Laser*>(rifle.GetAttachmentManager()->GetEquippedLaser());
    ASSERT_TRUE(laser);
    laser->Toggle();
    const auto run = [&](bool on) {
        scene.player.axisMovement = {0, on ? 1.0f : 0.0f};
        on ? Input().Press(Key::LeftShift) : Input().Release(Key::LeftShift);
        scene.RunFrames(20);
        EXPECT_EQ(scene.player.IsRunning(), on);
    };
    const auto isSeen = [&] { return laser->laserTransform->gameObject.ActiveInHierarchy(); };
    EXPECT_TRUE(isSeen());
    run(true);
    EXPECT_FALSE(isSeen());
    scene.Take(WeaponType::Handgun);
    run(false);
    scene.Take(WeaponType::AssaultRifle1);
    EXPECT_TRUE(isSeen());

    // The laser is hidden, too, if the weapon is taken on the run.
    scene.Take(WeaponType::Handgun);
    run(true);
    scene.Take(WeaponType::AssaultRifle1);
    EXPECT_TRUE(scene.player.IsRunning());
    EXPECT_FALSE(isSeen());
    run(false);
    EXPECT_TRUE(isSeen());
}

TEST(Weapons, TheBarrelsOfAMinigunTurnWhileItFires) {
    PlayerScene scene;
    Weapon& minigun = scene.Take(WeaponType::Minigun);
    const auto* barrels = minigun.GetComponentInChildren<game::MiniGunRotator>();
    ASSERT_TRUE(barrels);
    const Quaternion before = barrels->transform.LocalRotation();
    scene.RunSeconds(0.5);
    EXPECT_LT(Quaternion::Angle(barrels->transform.LocalRotation(), before), 1);
    scene.HoldFire(true);
    scene.RunSeconds(0.6);
    EXPECT_GT(Quaternion::Angle(barrels->transform.LocalRotation(), before), 5);
    scene.HoldFire(false);
}
