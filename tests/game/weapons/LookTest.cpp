#include <gtest/gtest.h>

#include "core/Layers.h"
#include "engine/input/Input.h"
#include "game/weapons/PlayerScene.h"
#include "player/Character.h"
#include "weapons/Movement.h"
#include "weapons/Weapon.h"
#include "weapons/attachments/Attachments.h"
#include "weapons/look/CameraLook.h"

using namespace engine;
using namespace game::Ombrevo::Kestrune;

static const ActionContext started{nullptr, ActionPhase::Started, {}, 0};

TEST(CameraLook, TurnsBodyAndCameraAndStopsAtItsLimits) {
    PlayerScene scene;
    const auto look = [&](Vector2 input, int frames) {
        for (int i = 0; i < frames; ++i) {
            scene.player.OnLook(input);
            scene.Step(1.0 / 60);
        }
        scene.player.OnLook({});
    };
    const Transform& eyes = scene.player.GetCameraWorld()->transform;
    look({50, 0}, 9);  // each unit turns by 0.2 degrees
    EXPECT_NEAR(scene.player.transform.EulerAngles().y, 90, 0.5f);
    const float limit = scene.player.GetComponentInChildren<CameraLook>()->yClamp.y;
    look({0, -100}, 20);
    EXPECT_NEAR(std::asin(-eyes.Forward().y) * RadiansToDegrees, limit, 0.5f);
    look({0, 50}, 1);  // turns back at once, as what went beyond the limit is forgotten
    EXPECT_NEAR(std::asin(-eyes.Forward().y) * RadiansToDegrees, limit - 10, 0.5f);
}

TEST(CameraLook, TurnsAsMuchSlowerAsTheSightsEnlarge) {
    PlayerScene scene;
    const auto turn = [&] {
        const Quaternion before = scene.player.transform.Rotation();
        scene.player.OnLook({100, 0});
        scene.RunFrames(1);
        scene.player.OnLook({});
        return Quaternion::Angle(before, scene.player.transform.Rotation());
    };
    for (const WeaponType type : {WeaponType::AssaultRifle1, WeaponType::AssaultRifle3}) {
        const float zoom = scene.Take(type).GetComponentInChildren<Scope>()->fieldOfViewMultiplierAim;
        const float fromTheHip = turn();
        scene.player.OnTryAiming(started);
        scene.RunRealSeconds(0.5);
        EXPECT_NEAR(turn(), fromTheHip * zoom, 0.5f) << int(type);
        scene.player.OnTryAiming({nullptr, ActionPhase::Canceled, {}, 0});
        scene.RunRealSeconds(0.5);
    }
}

TEST(LowerWeapon, SinksBeforeWallsOfTheMapAndOfPlayersButNotWhileShooting) {
    PlayerScene scene;
    scene.Take(WeaponType::AssaultRifle1);
    EXPECT_FALSE(scene.player.IsLowered());
    GameObject& wall = scene.AddWall(scene.player.transform.Position() + Vector3(0, 1.5f, 0.9f), {4, 3, 0.5f});
    for (const int layer : {game::Layer::Default, game::Layer::GravyGunObject}) {
        wall.SetLayer(layer);
        scene.RunFrames(3);
        EXPECT_TRUE(scene.player.IsLowered()) << layer;
    }
    scene.player.OnTryFire(game::FireButtonPressedState::Begin);
    scene.RunFrames(2);
    EXPECT_FALSE(scene.player.IsLowered());
}

TEST(LeaningMotion, KeepsTheEyesOutOfTheWallBesideThePlayer) {
    PlayerScene scene;
    const Transform& eyes = scene.player.GetCameraWorld()->transform;
    const float middle = eyes.Position().x;
    const auto lean = [&](Key key) {
        Input().Press(key);
        float farthest = 0;
        for (int i = 0; i < 60; ++i) {
            scene.RunFrames(1);
            farthest = std::max(farthest, std::abs(eyes.Position().x - middle));
        }
        Input().Release(key);
        scene.RunSeconds(1);
        return farthest;
    };
    EXPECT_GT(lean(Key::Period), 0.29f);
    const float wall = 0.4f;  // metres to the right of the player's middle
    scene.AddWall(scene.player.transform.Position() + Vector3(wall + 0.1f, 1.5f, 0), {0.2f, 3, 4});
    // The picture begins 0.1 m before the eyes, and its corners are 0.18 m away from them.
    EXPECT_LT(lean(Key::Period), wall - 0.18f);
    EXPECT_GT(lean(Key::Comma), 0.29f);
}

// While the player aims, the sights must be in the middle of the view.
TEST(OffsetMotion, AimingBringsTheSightsBeforeTheEye) {
    PlayerScene scene;
    for (const WeaponType type : {WeaponType::AssaultRifle1, WeaponType::Handgun, WeaponType::AssaultRifle3}) {
        Weapon& weapon = scene.Take(type);
        const Transform& eyes = scene.player.GetCameraWorld()->transform;
        const Transform& sight = *weapon.transform.Find("Sight");
        EXPECT_GT(std::abs(eyes.InverseTransformPoint(sight.Position()).x), 0.1f);
        scene.player.OnTryAiming(started);
        scene.RunRealSeconds(1);
        const Vector3 place = eyes.InverseTransformPoint(sight.Position());
        EXPECT_NEAR(place.x, 0, 0.006f) << int(type);
        EXPECT_NEAR(place.y, 0, 0.006f) << int(type);
        scene.player.OnTryAiming({nullptr, ActionPhase::Canceled, {}, 0});
        scene.RunRealSeconds(0.5);
    }
}
