#include <gtest/gtest.h>

#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/EnumNames.h"
#include "engine/base/RandomSource.h"
#include "engine/input/Input.h"
#include "engine/math/MathHelpers.h"
#include "game/weapons/PlayerScene.h"
#include "player/ChangeWeaponPanel.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "weapons/Bullet.h"
#include "weapons/Inventory.h"
#include "weapons/Movement.h"
#include "weapons/Weapon.h"
#include "weapons/attachments/Attachments.h"
#include "weapons/motion/MotionApplier.h"
#include "world/GuidedMissile.h"

using namespace engine;
using namespace game;
using namespace game::Ombrevo::Kestrune;

static const ActionContext pressed{nullptr, ActionPhase::Performed, {}, 0};

static const int WeaponTypeCount = int(EnumValues<WeaponType>().size());

static int BulletsInFlight() { return int(FindComponents<Bullet>().size()); }

TEST(Inventory, CarriesEveryWeaponUnderItsNumberAndShowsOne) {
    PlayerScene scene;
    auto& inventory = dynamic_cast<Inventory&>(*scene.player.inventory);
    ASSERT_EQ(int(inventory.Weapons().size()), WeaponTypeCount);
    EXPECT_EQ(inventory.GetEquippedIndex(), int(WeaponType::GravyGun));
    for (int i = 0; i < WeaponTypeCount; ++i) {
        scene.Take(WeaponType(i));
        EXPECT_EQ(inventory.GetEquippedIndex(), i);
        for (int other = 0; other < WeaponTypeCount; ++other)
            EXPECT_EQ(inventory.GetWeaponByIndex(other)->gameObject.ActiveSelf(), other == i);
    }
    EXPECT_EQ(inventory.GetNextIndex(), 0);
    const WeaponBehaviour* inHand = inventory.GetEquipped();
    EXPECT_EQ(inventory.Equip(WeaponType(WeaponTypeCount)), inHand) << "there is no such weapon";
}

TEST(Character, ASemiAutomaticWeaponFiresOnceAPressAndAnAutomaticOneWhileItIsHeld) {
    PlayerScene scene;
    Weapon& pistol = scene.Take(WeaponType::Handgun);
    const int full = pistol.ammunitionCurrent;
    ASSERT_GT(full, 2);
    scene.player.OnTryFire(FireButtonPressedState::Begin);
    scene.player.OnTryFire(FireButtonPressedState::Press);
    scene.player.OnTryFire(FireButtonPressedState::Press);  // too soon for a second shot
    EXPECT_EQ(pistol.ammunitionCurrent, full - 1);
    EXPECT_EQ(BulletsInFlight(), 1);
    scene.player.OnTryFire(FireButtonPressedState::Cancel);
    scene.Step(0.35);  // a very long frame, as on a slow device
    scene.player.OnTryFire(FireButtonPressedState::Begin);
    for (int step = 0; step < 15; ++step) scene.player.OnTryFire(FireButtonPressedState::Press);
    EXPECT_EQ(pistol.ammunitionCurrent, full - 2);
    scene.player.OnTryFire(FireButtonPressedState::Cancel);

    Weapon& rifle = scene.Take(WeaponType::AssaultRifle1);
    const int before = rifle.ammunitionCurrent;
    scene.player.OnTryFire(FireButtonPressedState::Begin);
    scene.RunRealSeconds(1);
    scene.player.OnTryFire(FireButtonPressedState::Cancel);
    const int shots = before - rifle.ammunitionCurrent;
    EXPECT_NEAR(float(shots), rifle.GetRateOfFire() / 60, 2.5f);
    scene.RunRealSeconds(0.5);
    EXPECT_EQ(rifle.ammunitionCurrent, before - shots);
}

TEST(Character, ShootsAndKicksAlikeAtEveryFrameRate) {
    struct Burst {
        int shots = 0;
        float kick = 0;  // degrees that the view was pushed up
    };
    const auto shoot = [](WeaponType type, double seconds, int framesASecond) {
        PlayerScene scene;
        Weapon& weapon = scene.Take(type);
        const int full = weapon.ammunitionCurrent;
        const Transform& eyes = scene.player.MotionApplier()->transform;
        Burst burst;
        scene.player.OnTryFire(FireButtonPressedState::Begin);
        for (int frame = 0; frame < int(seconds * framesASecond); ++frame) {
            scene.player.OnTryFire(FireButtonPressedState::Press);  // as the button does while it is held
            scene.Step(1.0 / framesASecond);
            burst.kick = std::max(burst.kick, -Math::DeltaAngle(0, eyes.LocalEulerAngles().x));
        }
        burst.shots = full - weapon.ammunitionCurrent;
        return burst;
    };
    for (const auto& [type, seconds] : {std::pair(WeaponType::SMG02, 2.0), {WeaponType::AssaultRifle2, 0.5}}) {
        const Burst usual = shoot(type, seconds, 60);
        EXPECT_GT(usual.kick, 0.5f);
        for (const int framesASecond : {30, 144}) {
            const Burst other = shoot(type, seconds, framesASecond);
            EXPECT_NEAR(other.shots, usual.shots, 1) << framesASecond;
            EXPECT_NEAR(other.kick, usual.kick, usual.kick * 0.2f) << framesASecond;
        }
    }
}

TEST(Character, AnActionEndsByItsClipAndHoldsTheOthersUp) {
    PlayerScene scene;
    Weapon& rifle = scene.Take(WeaponType::AssaultRifle1);
    const int full = rifle.GetAmmunitionTotal();
    rifle.ammunitionCurrent = 3;
    scene.player.OnTryPlayReload(pressed);
    EXPECT_TRUE(scene.player.IsReloading());
    scene.player.OnTryFire(FireButtonPressedState::Begin);
    scene.RunRealSeconds(0.3);
    EXPECT_EQ(rifle.ammunitionCurrent, 3);
    EXPECT_FALSE(scene.player.CanChangeWeapon());
    scene.player.OnTryFire(FireButtonPressedState::Cancel);
    scene.RunRealSeconds(2);
    EXPECT_FALSE(scene.player.IsReloading());
    EXPECT_EQ(rifle.ammunitionCurrent, full);

    const int grenades = scene.player.GetGrenadesCurrent();
    scene.player.OnTryThrowGrenade(pressed);
    EXPECT_TRUE(scene.player.IsThrowingGrenade());
    scene.player.OnTryMelee(pressed);
    EXPECT_FALSE(scene.player.IsMeleeing());
    scene.RunRealSeconds(1);
    EXPECT_FALSE(scene.player.IsThrowingGrenade());
    EXPECT_EQ(scene.player.GetGrenadesCurrent(), grenades - 1);

    scene.player.OnTryMelee(pressed);
    scene.player.OnTryInspect(pressed);
    EXPECT_FALSE(scene.player.IsInspecting());
    scene.RunRealSeconds(1);
    EXPECT_FALSE(scene.player.IsMeleeing());
    EXPECT_FALSE(scene.player.knife->ActiveSelf());
}

TEST(Character, AnActionThatWasCutOffHoldsNothingUpAndLeavesNothingInHand) {
    PlayerScene scene;
    Weapon& rifle = scene.Take(WeaponType::AssaultRifle1);
    const GameObject& magazine = rifle.magazineBehaviour->gameObject;
    const GameObject& grenade = scene.player.characterAnimator->transform.FindChildByName("Grenade")->gameObject;
    struct Case {
        void (Character::*action)(const ActionContext&);
        double seconds;  // until it is cut off
        const GameObject& shown;
    };
    for (const auto& [action, seconds, shown] :
         {Case{&Character::OnTryPlayReload, 0.5, magazine}, Case{&Character::OnTryMelee, 0.3, *scene.player.knife},
          Case{&Character::OnTryThrowGrenade, 0.3, grenade}}) {
        for (const bool bySwitchingOff : {true, false}) {
            rifle.FillAmmunition(0);
            (scene.player.*action)(pressed);
            EXPECT_FALSE(scene.player.CanChangeWeapon());
            scene.RunRealSeconds(seconds);
            EXPECT_EQ(shown.ActiveSelf(), &shown != &magazine);
            if (bySwitchingOff) {
                scene.player.gameObject.SetActive(false);
                scene.RunRealSeconds(1);
                scene.player.gameObject.SetActive(true);
            } else {
                scene.Take(WeaponType::Handgun);
            }
            scene.RunRealSeconds(0.5);
            EXPECT_TRUE(scene.player.CanChangeWeapon());
            EXPECT_EQ(shown.ActiveSelf(), &shown == &magazine);
            scene.Take(WeaponType::AssaultRifle1);
        }
    }
    // Moving the player elsewhere does not interrupt reloading.
    scene.player.OnTryPlayReload(pressed);
    scene.player.SetPosition({3, 0, 3});
    EXPECT_TRUE(scene.player.IsReloading());
}

TEST(Character, TheViewRestsAfterADeathInATurn) {
    PlayerScene scene;
    scene.player.OnLook({8, 0});
    scene.player.gameObject.SetActive(false);
    scene.RunRealSeconds(0.5);
    scene.player.gameObject.SetActive(true);
    const Vector3 ahead = scene.player.Eyes()->transform.Forward();
    scene.RunRealSeconds(0.5);
    EXPECT_LT(Vector3::Angle(scene.player.Eyes()->transform.Forward(), ahead), 5);
}

TEST(Character, AWeaponThatWasPutAwayComesBackByTheSameKeyOrWithAnother) {
    PlayerScene scene;
    scene.Take(WeaponType::AssaultRifle1);
    const auto press = [&] {
        Input().Press(Key::H);
        scene.RunRealSeconds(0.1);
        Input().Release(Key::H);
        scene.RunRealSeconds(0.5);
    };
    press();
    EXPECT_TRUE(scene.player.IsHolstered());
    press();
    EXPECT_FALSE(scene.player.IsHolstered());
    press();
    // The weapon stays away during a ride and afterwards.
    scene.player.gameObject.SetActive(false);
    scene.RunRealSeconds(0.5);
    scene.player.gameObject.SetActive(true);
    scene.RunRealSeconds(0.5);
    EXPECT_TRUE(scene.player.IsHolstered());
    EXPECT_TRUE(
        scene.player.characterAnimator->CurrentState(scene.player.characterAnimator->LayerIndex("Layer Holster"))
            .Is("Bare Hands"));
    Weapon& pistol = scene.Take(WeaponType::Handgun);
    const int full = pistol.ammunitionCurrent;
    scene.player.OnTryFire(FireButtonPressedState::Press);
    EXPECT_EQ(pistol.ammunitionCurrent, full - 1);
}

TEST(Character, HandsStayUsableWhateverIsPressedWhen) {
    PlayerScene scene;
    // Changes the weapon again after each number of frames, as the first change may just have put the old weapon away.
    for (int frames = 1; frames < 24; ++frames) {
        scene.player.OnTryInventoryNext(WeaponType::AssaultRifle1);
        for (int i = 0; i < frames; ++i) scene.Step(1.0 / 60);
        scene.player.OnTryInventoryNext(WeaponType::Handgun, frames % 2 == 0);
        scene.RunRealSeconds(1);
        ASSERT_TRUE(scene.player.CanChangeWeapon()) << "after " << frames << " frames";
        scene.player.OnTryInventoryNext(WeaponType::GravyGun);
        scene.RunRealSeconds(1);
        ASSERT_EQ(scene.player.EquippedWeapon()->weaponType, WeaponType::GravyGun) << "after " << frames << " frames";
    }

    auto& dice = World::Current().Random();
    const std::vector<std::function<void()>> actions = {
        [&] { scene.player.OnTryInventoryNext(WeaponType(dice.Range(0, WeaponTypeCount)), dice.Chance(0.2f)); },
        [&] { scene.player.OnTryInventoryNext(WeaponType(dice.Range(0, WeaponTypeCount))); },
        [&] { scene.player.OnTryFire(FireButtonPressedState::Begin); },
        [&] { scene.player.OnTryFire(FireButtonPressedState::Press); },
        [&] { scene.player.OnTryFire(FireButtonPressedState::Cancel); },
        [&] { scene.player.OnTryPlayReload(pressed); },
        [&] { scene.player.OnTryInspect(pressed); },
        [&] { scene.player.OnTryHolster(pressed); },
        [&] { scene.player.OnTryThrowGrenade(pressed); },
        [&] { scene.player.OnTryMelee(pressed); },
    };
    for (int round = 0; round < 40; ++round) {
        std::string done;
        for (int i = 0; i < 25; ++i) {
            const int action = dice.Range(0, int(actions.size()));
            done += std::to_string(action) + ' ';
            actions[action]();
            for (int frames = dice.Range(0, 16); frames > 0; --frames) scene.Step(1.0 / 60);
        }
        scene.player.OnTryFire(FireButtonPressedState::Cancel);
        scene.player.characterHealth->health = 100;
        // The player may be steering a missile.
        for (GuidedMissile* missile : FindComponents<GuidedMissile>()) missile->Explosion(Vector3::Up);
        scene.RunRealSeconds(4.5);
        ASSERT_TRUE(scene.player.CanChangeWeapon()) << "round " << round << ": " << done;
        scene.player.OnTryInventoryNext(WeaponType::Crowbar);
        scene.RunRealSeconds(1);
        ASSERT_EQ(scene.player.EquippedWeapon()->weaponType, WeaponType::Crowbar) << "round " << round << ": " << done;
    }
}

TEST(Character, AWeaponThatWasPutAwayIsTakenOutByItsButton) {
    PlayerScene scene;
    ChangeWeaponPanel& panel = *ChangeWeaponPanel::Instance();
    const auto take = {&ChangeWeaponPanel::GravyGun_OnClick, &ChangeWeaponPanel::ToolsOnClick,
                       &ChangeWeaponPanel::MainGunButtn_OnClick};
    for (const auto button : take) {
        (panel.*button)();
        scene.RunRealSeconds(1.5);
        const auto* held = scene.player.EquippedWeapon();
        scene.player.OnTryHolster(pressed);
        scene.RunRealSeconds(1);
        ASSERT_TRUE(scene.player.IsHolstered());
        (panel.*button)();
        scene.RunRealSeconds(1.5);
        EXPECT_FALSE(scene.player.IsHolstered());
        EXPECT_EQ(scene.player.EquippedWeapon(), held);
    }
}

TEST(Character, AShotgunIsLoadedRoundByRound) {
    PlayerScene scene;
    Weapon& shotgun = scene.Take(WeaponType::AssaultRifle2);
    const int full = shotgun.GetAmmunitionTotal();
    shotgun.ammunitionCurrent = full - 2;
    scene.player.OnTryPlayReload(pressed);
    scene.RunRealSeconds(0.8);
    EXPECT_EQ(shotgun.ammunitionCurrent, full - 1);
    scene.RunRealSeconds(2);
    EXPECT_EQ(shotgun.ammunitionCurrent, full);
    EXPECT_FALSE(scene.player.IsReloading());
}

TEST(Character, TheLastRoundBringsTheCrowbarWhateverHeIsDoing) {
    PlayerScene scene;
    Weapon& pistol = scene.Take(WeaponType::Handgun);
    pistol.ammunitionCurrent = 1;
    scene.player.OnTryFire(FireButtonPressedState::Press);
    EXPECT_EQ(scene.player.EquippingWeaponType(), WeaponType::Crowbar);
    scene.RunRealSeconds(1);
    EXPECT_EQ(scene.player.EquippedWeapon()->weaponType, WeaponType::Crowbar);

    // An empty handgun only clicks.
    Weapon& empty = scene.Take(WeaponType::Handgun);
    scene.player.OnTryFire(FireButtonPressedState::Press);
    EXPECT_EQ(empty.ammunitionCurrent, 0);
    EXPECT_EQ(
        scene.player.characterAnimator->CurrentState(scene.player.characterAnimator->LayerIndex("Layer Overlay")).hash,
        AnimatorName("Fire Empty").hash);
}

TEST(Character, AnEmptyWeaponClicksAsOftenAsItWouldShootAndBareHandsAreSilent) {
    for (const auto& [type, clicksASecond] : {std::pair(WeaponType::Handgun, 6), {WeaponType::EmptyHands, 0}}) {
        PlayerScene scene;
        scene.Take(type).ammunitionCurrent = 0;
        int clicks = 0;
        for (int step = 0; step < 50; ++step) {
            scene.player.OnTryFire(FireButtonPressedState::Press);
            scene.Step(0.02);
            for (const auto* sound : FindComponents<AudioSource>()) {
                if (sound->Name() != "Audio Source -> click.empty") continue;
                ++clicks;
                sound->gameObject.name = "counted";
            }
        }
        EXPECT_EQ(clicks, clicksASecond) << NameOf(type);
    }
}

TEST(Character, ARocketLauncherReloadsAfterEachShotWithoutGettingNewRockets) {
    PlayerScene scene;
    Weapon& launcher = scene.Take(WeaponType::RocketLauncher);
    const int rockets = launcher.ammunitionCurrent;
    scene.player.OnTryFire(FireButtonPressedState::Press);
    EXPECT_TRUE(scene.player.IsReloading());
    scene.RunRealSeconds(3);
    EXPECT_FALSE(scene.player.IsReloading());
    EXPECT_EQ(launcher.ammunitionCurrent, rockets - 1);
    scene.player.OnTryPlayReload({.action = nullptr, .phase = ActionPhase::Performed, .value = {}});
    scene.RunRealSeconds(3);
    EXPECT_EQ(launcher.ammunitionCurrent, rockets) << "it is loaded like any gun";
}

TEST(Character, RunsForwardsOnlyAndNeitherCrouchedNorAiming) {
    PlayerScene scene;
    scene.Take(WeaponType::AssaultRifle1);
    const auto runs = [&](Vector2 input) {
        scene.player.OnTryRun({nullptr, ActionPhase::Started, {}, 0});
        for (int i = 0; i < 3; ++i) {
            scene.player.axisMovement = input;
            scene.Step(1.0 / 60);
        }
        return scene.player.IsRunning();
    };
    EXPECT_TRUE(runs({0, 1}));
    EXPECT_TRUE(runs({1, 1})) << "two keys together";
    EXPECT_FALSE(runs({0, -1}));
    EXPECT_FALSE(runs({1, 0.1f}));
    scene.player.OnTryAiming({nullptr, ActionPhase::Started, {}, 0});
    EXPECT_FALSE(runs({0, 1}));
    scene.player.OnTryAiming({nullptr, ActionPhase::Canceled, {}, 0});
    scene.movement.TryCrouch(true);
    EXPECT_FALSE(runs({0, 1}));
}
