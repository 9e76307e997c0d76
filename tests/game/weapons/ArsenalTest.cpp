// Tests everything that the player can take in hand, and what the newest weapons do.
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "actors/CombatActorBase.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/EnumNames.h"
#include "engine/physics/Body.h"
#include "engine/render/ParticleSystem.h"
#include "game/catalogue/BuilderScene.h"
#include "player/ChangeWeaponPanel.h"
#include "player/CharacterHealth.h"
#include "player/ShootButton.h"
#include "player/ViewController.h"
#include "scene/IKAttachments.h"
#include "weapons/AHashes.h"
#include "weapons/CharacterKinematics.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/Revolver.h"
#include "weapons/WeaponBuilder.h"
#include "weapons/WeaponPicture.h"
#include "world/GuidedMissile.h"
#include "world/LabubuTransformed.h"

namespace game {
namespace {

using namespace Ombrevo::Kestrune;

std::set<const AudioSource*> Playing() {
    std::set<const AudioSource*> sources;
    for (const AudioSource* source : FindComponents<AudioSource>())
        if (source->IsPlaying()) sources.insert(source);
    return sources;
}

// --- All of them ---

TEST(Arsenal, WhateverThePlayerHasIsHeldSeenAndHeardInUse) {
    BuilderScene scene;
    const auto& arms = *scene.player.GetComponentInChildren<CharacterKinematics>(true);
    Animator& animator = *scene.player.characterAnimator;
    const int overlay = animator.LayerIndex("Layer Overlay");
    // Weapons that are silent without a target, or hum all the time and only grow louder.
    const std::set needsTarget{WeaponType::GravyGun, WeaponType::Block,     WeaponType::GrabHands,
                               WeaponType::LaserGun, WeaponType::OmniLaser, WeaponType::FlameThrower,
                               WeaponType::WaterGun};
    scene.player.characterHealth->maxHealth = 1e6f;  // some weapons cause explosions near the player
    scene.player.characterHealth->AddHp(1000000);
    for (const auto& [type, row] : WeaponRows()) {
        if (row.magazine == 0) continue;
        SCOPED_TRACE(row.type);
        Weapon& weapon = scene.Take(type);
        ASSERT_EQ(weapon.weaponType, type);
        scene.RunRealSeconds(0.5);
        if (const auto* grips = weapon.GetComponent<IKAttachmentsHandler>())
            for (const auto& grip : grips->ikAttachments) {
                const auto& arm = grip.side == Direction::left ? arms.armLeftHierarchy : arms.armRightHierarchy;
                EXPECT_LT(Vector3::Distance(arm[2]->Position(), grip.attachmet->Position()), 0.05f)
                    << grip.attachmet->Name();
            }
        for (const auto* burst : weapon.GetComponentsInChildren<MuzzleFlash>(true))
            for (const auto* particles : burst->GetComponentsInChildren<ParticleSystem>(true))
                EXPECT_FALSE(particles->playOnEnable) << burst->Name() << " bursts before any shot";
        EXPECT_TRUE(weapon.HasAmmunition());
        const auto before = Playing();
        bool clicked = false, heard = false;
        scene.HoldFire(true);
        for (int i = 0; i < 40; ++i) {
            if (i % 10 == 0) scene.player.OnTryFire(FireButtonPressedState::Press);
            scene.RunFrames(1);
            clicked |= animator.CurrentState(overlay).Is("Fire Empty");
            heard |= !std::ranges::includes(before, Playing());
        }
        scene.HoldFire(false);
        EXPECT_FALSE(clicked);
        EXPECT_TRUE(heard || needsTarget.contains(type));
        scene.RunRealSeconds(3);
        if (auto* view = ViewController::Instance(); view->guidedMissile) view->guidedMissile->Explosion(Vector3::Up);
        scene.RunRealSeconds(1);
        scene.player.characterHealth->AddHp(1000000);
    }
}

// --- Revolver ---

TEST(Revolver, EachShotDropsTheHammerAndTurnsTheCylinderOn) {
    PlayerScene scene;
    auto& revolver = dynamic_cast<Revolver&>(scene.Take(WeaponType::Revolver));
    ASSERT_TRUE(revolver.hammer && revolver.barrel);
    const auto turnOf = [&] { return revolver.barrel->LocalEulerAngles().z; };
    revolver.Fire();
    scene.RunRealSeconds(0.2);
    const float halfCocked = Quaternion::Angle(revolver.hammer->LocalRotation(), Quaternion::Identity);
    EXPECT_NEAR(halfCocked, 24, 3);
    scene.RunRealSeconds(0.4);
    EXPECT_NEAR(turnOf(), 60, 0.5f);
    EXPECT_NEAR(Quaternion::Angle(revolver.hammer->LocalRotation(), Quaternion::Identity), 60, 0.5f);
    for (int shot = 1; shot < 6; ++shot) {
        EXPECT_EQ(revolver.Shoots(), shot);
        revolver.Fire();
        EXPECT_LT(Quaternion::Angle(revolver.hammer->LocalRotation(), Quaternion::Identity), 1);
        scene.RunRealSeconds(0.6);
    }
    EXPECT_EQ(revolver.Shoots(), 0);
    EXPECT_EQ(revolver.ammunitionCurrent, 0);
}

// --- Missile launcher ---

TEST(Stinger, ItsMissileTakesTheViewUntilItExplodesAndCostsNothing) {
    PlayerScene scene;
    scene.AddWall({0, 5, 40}, {80, 10, 1});
    Weapon& launcher = scene.Take(WeaponType::Stinger);
    scene.player.transform.SetRotation(Quaternion::Identity);
    const int rounds = launcher.ammunitionCurrent;
    scene.HoldFire(true);
    scene.player.OnTryFire(FireButtonPressedState::Press);
    scene.RunFrames(2);
    ViewController& view = *ViewController::Instance();
    ASSERT_TRUE(view.guidedMissile);
    EXPECT_FALSE(ShootButton::Instance() && ShootButton::Instance()->IsPressed());  // one missile for each press
    EXPECT_FALSE(scene.player.gameObject.ActiveInHierarchy());
    EXPECT_TRUE(scene.RunUntil([&] { return scene.player.gameObject.ActiveInHierarchy(); }, 20));
    scene.RunRealSeconds(1);
    EXPECT_TRUE(scene.player.IsAlive());
    EXPECT_EQ(launcher.ammunitionCurrent, rounds);
}

TEST(Stinger, ItsMissileStartsOnThePlayersSideOfWhatIsRightBeforeHim) {
    for (const Vector3 aim : {Vector3(0, 0, 1), Vector3(0, -1, 0.5f)}) {  // at a wall, and at the ground
        BuilderScene scene;
        const Vector3 feet = scene.player.transform.Position();
        scene.AddWall(feet + Vector3(0, 1.5f, 1), {6, 3, 0.2f});
        Weapon& launcher = scene.Take(WeaponType::Stinger);
        scene.LookAt(scene.eyes.Position() + aim * 10);
        launcher.Fire();
        const Ref<GuidedMissile> missile = ViewController::Instance()->guidedMissile;
        ASSERT_TRUE(missile);
        EXPECT_LT(missile->transform.Position().z, feet.z + 1);
        EXPECT_GT(missile->transform.Position().y, feet.y);
        EXPECT_TRUE(scene.RunUntil([&] { return scene.player.gameObject.ActiveInHierarchy(); }, 2));
        EXPECT_TRUE(scene.player.IsAlive());
    }
}

// --- Figure gun ---

TEST(FigureGun, LeavesTheFigureInTheRoom) {
    BuilderScene scene;
    const Ref<CombatActorBase> actor = scene.Put(GameObjectType::CameraMan, {0, 0, 6}).combatActor;
    scene.AddWall({0, 3.1f, 6}, {16, 0.2f, 16});  // the ceiling
    Weapon& gun = scene.Take(WeaponType::LabubuGun);
    scene.LookAt(actor->transform.Position() + Vector3::Up * 1.5f);
    gun.Fire();
    scene.RunSeconds(2);
    const auto* figure = FindComponent<LabubuTransformed>();
    ASSERT_TRUE(figure);
    EXPECT_LT(figure->transform.Position().y, 1);
}

TEST(FigureGun, MakesAFigureOfWhomItReaches) {
    const struct {
        float distance;
        bool works, lies = false;
    } cases[] = {{8, true}, {45, false}, {8, true, true}};
    for (const auto& [distance, works, lies] : cases) {
        BuilderScene scene;
        InteractableGravyObject& body = scene.Put(GameObjectType::CameraMan, {0, 0, distance});
        const Ref<CombatActorBase> actor = body.combatActor;
        Weapon& gun = scene.Take(WeaponType::LabubuGun);
        if (lies) body.Push(Vector3::Forward, 100);
        scene.RunSeconds(1);
        const Vector3 aim = lies ? body.rootBone->Position() : body.transform.Position() + Vector3::Up;
        scene.LookAt(aim);
        gun.Fire();
        scene.RunFrames(3);
        EXPECT_EQ(!actor, works) << distance;
        const auto figures = FindComponents<LabubuTransformed>();
        ASSERT_EQ(figures.size(), works ? 1u : 0u) << distance;
        if (!works) continue;
        EXPECT_NEAR(figures[0]->transform.Position().y, aim.y + 1.5f, 0.3f);
        const Vector3 spin = figures[0]->GetComponent<Body>()->AngularVelocity();
        EXPECT_LE(std::max({spin.x, spin.y, spin.z}), 0.01f);
    }
}

}  // namespace
}  // namespace game
