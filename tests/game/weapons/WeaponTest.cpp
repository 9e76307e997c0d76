/*
 * Puts a weapon in a player's hands, fires it and checks what follows: rounds left, bullets out of
 * the pool and back in it, damage to actors, the light at the muzzle. The weapon cases build a
 * fresh scene, take a weapon by its type, fire it directly or by holding the button, let simulated
 * time pass and then read the state of the weapon or its target. The last case needs no player and
 * puts an attachment manager together by hand.
 */
#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "core/Layers.h"
#include "engine/base/EnumNames.h"
#include "engine/physics/Body.h"
#include "engine/render/Light.h"
#include "game/catalogue/BuilderScene.h"
#include "player/Character.h"
#include "weapons/Bullet.h"
#include "weapons/Pool.h"
#include "weapons/Weapon.h"
#include "weapons/attachments/WeaponAttachmentManager.h"

using namespace engine;
using namespace game;
using namespace game::Ombrevo::Kestrune;

TEST(Weapon, RefillsKeepToTheMagazineButForADoubledOne) {
    PlayerScene scene;
    Weapon& rifle = scene.Take(WeaponType::AssaultRifle1);
    const int total = rifle.GetAmmunitionTotal();
    rifle.ammunitionCurrent = 5;
    rifle.FillAmmunition(3);
    EXPECT_EQ(rifle.ammunitionCurrent, 8);
    // 8 + 1000 would run over the magazine, so the surplus is dropped and the load stops at the
    // total.
    rifle.FillAmmunition(1000);
    EXPECT_EQ(rifle.ammunitionCurrent, total);
    rifle.FillAmmunitionX2();
    EXPECT_EQ(rifle.ammunitionCurrent, total * 2);
    // The load is clamped even when nothing is added, so a refill of 0 takes the doubled load from
    // total * 2 back to total.
    rifle.FillAmmunition(0);
    EXPECT_EQ(rifle.ammunitionCurrent, total);
}

TEST(Weapon, AShotgunSpendsOneRoundForAllItsPellets) {
    PlayerScene scene;
    Weapon& shotgun = scene.Take(WeaponType::AssaultRifle2);
    // Holds the bullets that are ready to be taken, so a shot shortens it by one entry for each
    // pellet while the magazine loses a single round.
    const size_t ready = shotgun.pool->objects.size();
    const int rounds = shotgun.ammunitionCurrent;
    shotgun.Fire(1);
    EXPECT_EQ(shotgun.ammunitionCurrent, rounds - 1);
    EXPECT_EQ(shotgun.pool->objects.size(), ready - size_t(shotgun.shotCount));
    scene.RunRealSeconds(6);
    EXPECT_EQ(shotgun.pool->objects.size(), ready);  // all pellets have returned to the pool
}

TEST(Weapon, AllPelletsOfAShotgunArrive) {
    BuilderScene scene;
    SetUpCollisionLayers();
    CombatActorHealth& giant = *scene.Put(GameObjectType::TitanCameraMan, {0, 0, 6}).combatActor->health;
    // Enough health to outlive the whole volley. The loss can then be counted pellet by pellet:
    // with eight pellets of 10 damage each, 920 would be left, and one miss would leave 930.
    giant.currentHp = 1000;
    Weapon& shotgun = scene.Take(WeaponType::AssaultRifle2);
    scene.LookAt({0, 1.3f, 6});
    shotgun.Fire(1);
    scene.RunSeconds(0.5);
    EXPECT_EQ(giant.currentHp, 1000 - float(shotgun.shotCount) * shotgun.damage);
}

TEST(Weapon, PelletsSpreadToAllSidesWhereverThePlayerLooks) {
    // At yaw 0 the player looks along z, at 90 along x. A spread added along the world's x axis
    // would look right at 0, but at 90 it would lie along the line of sight and the pellets would
    // no longer part sideways.
    for (const float yaw : {0, 90}) {
        PlayerScene scene;
        Weapon& shotgun = scene.Take(WeaponType::AssaultRifle2);
        scene.player.LookAlong(Quaternion::Euler(0, yaw, 0));
        scene.RunRealSeconds(0.5);
        shotgun.Fire(1);
        Bounds ends;
        for (const auto* pellet : FindComponents<Bullet>())
            ends.Encapsulate(shotgun.playerCamera->InverseTransformDirection(pellet->transform.Forward()));
        // Directions are measured in the camera's space, where x is sideways and y is up. They
        // have length 1, so an extent of 0.01 stands for a little more than half a degree to
        // either side.
        EXPECT_GT(ends.extents.x, 0.01f) << yaw;
        EXPECT_GT(ends.extents.y, 0.01f) << yaw;
    }
}

TEST(Weapon, NothingFliesThroughAWallAtWhichThePlayerStands) {
    for (const WeaponType type : {WeaponType::Handgun, WeaponType::AssaultRifle3, WeaponType::GravyGun}) {
        BuilderScene scene;
        SetUpCollisionLayers();
        Weapon& weapon = scene.Take(type);
        scene.player.SetPosition({});
        scene.LookAt({0, 1.7f, 50});
        // The wall's middle lies half a metre ahead of the player, which is also the limit for the
        // shots below.
        scene.AddWall({0, 2, 0.5f}, {20, 4, 0.2f});
        scene.RunSeconds(0.2);
        if (type == WeaponType::GravyGun)
            scene.player.Grenade();
        else
            weapon.Fire(0);
        // Starting below any real position makes the last check fail when no shot was ever seen,
        // so the test cannot pass just because nothing was fired.
        float farthest = -INFINITY;
        // Looks after each frame instead of once at the end, because a shot that went through the
        // wall might be gone again by then.
        for (int i = 0; i < 30; ++i) {
            scene.RunFrames(1);
            for (const Body* shot : FindComponents<Body>())
                if (shot->gameObject.Layer() == Layer::AllyShots) farthest = std::max(farthest, shot->Position().z);
        }
        EXPECT_LT(farthest, 0.5f) << NameOf(type);
        EXPECT_GT(farthest, 0) << NameOf(type);
    }
}

TEST(Weapon, PutAwayRightAfterAShotItIsDarkWhenItComesBack) {
    PlayerScene scene;
    Weapon& rifle = scene.Take(WeaponType::AssaultRifle1);
    rifle.Fire();
    // Without a lit flash here the check at the end would prove nothing.
    ASSERT_TRUE(rifle.muzzleBehaviour->GetFlashLight()->Enabled());
    // No frame runs between the shot and this line, so the flash is cut off while it is still on.
    // It has to be dark as soon as the player is active again, before another frame could put it
    // out.
    scene.player.gameObject.SetActive(false);
    scene.RunRealSeconds(1);
    scene.player.gameObject.SetActive(true);
    EXPECT_FALSE(rifle.muzzleBehaviour->GetFlashLight()->Enabled());
}

TEST(Weapon, IsHarmlessWhileItIsPutAwayButClawsStay) {
    // The flag tells whether the weapon still hurts after holstering. The first entry spells out
    // std::pair because the element type of the list is deduced from it; the braced ones convert
    // to that type.
    for (const auto& [type, hurts] :
         {std::pair(WeaponType::LaserGun, false), {WeaponType::FireWand, false}, {WeaponType::GodzillaFire, true}}) {
        BuilderScene scene;
        const CombatActorHealth& actor = *scene.Put(GameObjectType::CameraMan, {0, 0, 3}).combatActor->health;
        const float full = actor.currentHp;
        scene.Take(type);
        // Calls the input handler directly with a performed action, as if the key had been
        // pressed.
        scene.player.OnTryHolster({nullptr, ActionPhase::Performed, {}, 0});
        scene.RunRealSeconds(1);
        scene.LookAt({0, 1.1f, 3});
        scene.HoldFire(true);
        scene.RunSeconds(1);
        EXPECT_EQ(actor.currentHp < full, hurts) << NameOf(type);
    }
}

TEST(Weapon, AMinigunWindsUpAndForgetsItWhenTheButtonIsLetGo) {
    PlayerScene scene;
    Weapon& minigun = scene.Take(WeaponType::Minigun);
    const int full = minigun.ammunitionCurrent;
    // Three presses of 0.3 seconds make 0.9 seconds of holding in all, but the pauses between them
    // must keep them from adding up. The unbroken 1.5 seconds further down do spend rounds.
    for (int i = 0; i < 3; ++i) {
        scene.HoldFire(true);
        scene.RunRealSeconds(0.3);
        scene.HoldFire(false);
        scene.RunRealSeconds(0.1);
    }
    EXPECT_EQ(minigun.ammunitionCurrent, full);
    scene.HoldFire(true);
    scene.RunRealSeconds(1.5);
    EXPECT_LT(minigun.ammunitionCurrent, full);
}

TEST(WeaponAttachmentManager, ChoosesOnceOfEachKindWithinItsLimits) {
    TestWorld world;
    // The scope is drawn at random, so one round proves little. If the barred scope were as likely
    // as the other two, it would escape notice in 20 rounds with a chance of (2/3)^20, about 0.03
    // percent.
    for (int round = 0; round < 20; ++round) {
        auto& weapon = GameObject::Create("Weapon");
        auto& manager = weapon.AddComponent<WeaponAttachmentManager>();
        const auto child = [&] { return &GameObject::Create("Part", &weapon.GetTransform()); };
        auto& sights = child()->AddComponent<Scope>();
        manager.scopeDefaultBehaviour = sights;
        manager.scopeArray = {child()->AddComponent<Scope>(), child()->AddComponent<Scope>(),
                              child()->AddComponent<Scope>()};
        manager.scopeIndexRandom = true;
        // Bars index 0 from the draw, which leaves the scopes 1 and 2.
        manager.scopeIndexFirst = 1;
        manager.magazineArray = {child()->AddComponent<Magazine>()};
        manager.gripArray = {child()->AddComponent<Grip>()};
        manager.gripIndex = 5;  // there is no such grip, so none is chosen
        // No scope is chosen yet, although the arrays are filled. One is there once the magazine
        // has been asked for, so the order of these calls matters.
        EXPECT_EQ(manager.GetEquippedScope(), nullptr);
        ASSERT_NE(manager.GetEquippedMagazine(), nullptr);
        auto* scope = manager.GetEquippedScope();
        ASSERT_NE(scope, nullptr);
        EXPECT_NE(scope, manager.scopeArray[0].Get());
        EXPECT_TRUE(scope->gameObject.ActiveSelf());
        EXPECT_FALSE(manager.scopeArray[0]->gameObject.ActiveSelf());
        EXPECT_EQ(manager.GetEquippedGrip(), nullptr);
        EXPECT_FALSE(manager.gripArray[0]->gameObject.ActiveSelf());
    }
}
