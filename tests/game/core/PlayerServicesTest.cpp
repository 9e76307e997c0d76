#include <gtest/gtest.h>

#include "core/GlobalSettings.h"
#include "core/SoundManager.h"
#include "core/iOSManager.h"
#include "engine/audio/Audio.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/physics/CharacterController.h"
#include "engine/platform/Platform.h"
#include "game/weapons/PlayerScene.h"
#include "player/CameraControlInput.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/UserInputManager.h"
#include "player/iOSSaves.h"
#include "scene/Map.h"
#include "scene/PauseManager.h"
#include "vehicles/TanksControlls.h"

namespace game {
namespace {

TEST(GlobalSettings, AreClampedStoredAndAnnounced) {
    TemporaryFolder stored;
    {
        TestWorld world(stored.path);
        EXPECT_EQ(GlobalSettings::LookSensitivity(), 0.2f);
        EXPECT_TRUE(GlobalSettings::Vibration());
        int volumeChanges = 0;
        GlobalSettings::OnMainVolumeChanged->Add([&] { ++volumeChanges; });
        GameObject::Create("sound").AddComponent<SoundManager>();
        GlobalSettings::SetMainVolume(0.4f);
        EXPECT_EQ(Audio().Volume(), 0.4f);
        GlobalSettings::SetMainVolume(1.7f);
        EXPECT_EQ(Audio().Volume(), 1);
        EXPECT_EQ(volumeChanges, 2);
        GlobalSettings::SetMainVolume(0.25f);
        GlobalSettings::SetLookSensitivity(-0.3f);
        Preferences().SetInt("vibrationSave", 2);
        Preferences().Save();
    }
    TestWorld again(stored.path);
    EXPECT_EQ(GlobalSettings::MainVolume(), 0.25f);
    EXPECT_EQ(Audio().Volume(), 0.25f) << "from the first use on";
    EXPECT_EQ(GlobalSettings::LookSensitivity(), 0);
    EXPECT_FALSE(GlobalSettings::Vibration());
}

TEST(PauseManager, ProtectsThePlayerWhileTheGameIsInterrupted) {
    PlayerScene world;
    PauseManager& pause = *PauseManager::Instance();
    auto* controller = world.player.GetComponent<CharacterController>();
    const CharacterHealth& health = *world.player.characterHealth;
    world.SetFocused(false);
    EXPECT_FALSE(*PauseManager::paused) << "not in the first five seconds";
    world.SetFocused(true);
    world.RunSeconds(5);

    world.SetFocused(false);
    EXPECT_TRUE(*PauseManager::paused);
    EXPECT_TRUE(health.immortalForever);
    EXPECT_FALSE(controller->DetectsCollisions());
    world.SetFocused(true);
    EXPECT_FALSE(*PauseManager::paused);
    EXPECT_TRUE(health.immortalForever) << "for a moment more";
    world.RunSeconds(0.25);
    EXPECT_FALSE(health.immortalForever);
    EXPECT_TRUE(controller->DetectsCollisions());

    // The player types a name, or chooses a picture in a dialog of the desktop, which has the focus meanwhile.
    pause.PauseApplication();
    world.SetFocused(false);
    world.SetFocused(true);
    world.RunSeconds(0.5);
    EXPECT_TRUE(health.immortalForever) << "the window is still open";
    pause.PlayApplication();
    world.RunSeconds(0.5);
    EXPECT_FALSE(health.immortalForever);

    // The end of an earlier pause must not end the protection of a new one.
    pause.PauseApplication();
    pause.PlayApplication();
    pause.PauseApplication();
    world.RunSeconds(0.5);
    EXPECT_TRUE(health.immortalForever);
}

TEST(UserInputManager, ReadsKeysOrTheStickOnTheScreen) {
    {
        TestWorld world;
        auto& input = GameObject::Create("input").AddComponent<UserInputManager>();
        for (Key key : {Key::W, Key::D}) Input().Press(key);
        world.RunFrames(1);
        EXPECT_EQ(input.GetControlledMoveInput(), Vector2(1, 1)) << "not normalised";
        Input().Press(Key::A);
        Input().Release(Key::W);
        world.RunFrames(1);
        EXPECT_EQ(input.GetControlledMoveInput(), Vector2::Zero);
        EXPECT_FALSE(input.ShootButtonPressed());
    }
    TestWorld world;
    Platform().device.kind = DeviceKind::Phone;
    auto& input = GameObject::Create("input").AddComponent<UserInputManager>();
    EXPECT_EQ(input.GetControlledMoveInput(), Vector2::Zero);
    auto& stick = GameObject::Create("stick").AddComponent<TanksControlls>();
    stick.HorizontalValue = 0.3f;
    stick.VerticalValue = 0.4f;
    EXPECT_EQ(input.GetControlledMoveInput(), Vector2(0.3f, 0.4f));
    stick.HorizontalValue = 0.8f;
    stick.VerticalValue = 0.9f;
    EXPECT_NEAR(input.GetControlledMoveInput().Length(), 1, 1e-5);

    auto& later = GameObject::Create("later").AddComponent<UserInputManager>();
    Destroy(input.gameObject);
    world.RunFrames(2);
    EXPECT_EQ(UserInputManager::Instance(), &later);
}

TEST(CameraControlInput, FollowsOneFingerOfTheRightHalf) {
    TestWorld world;
    Platform().device.kind = DeviceKind::Phone;
    GameObject::Create("input").AddComponent<UserInputManager>();
    Input().SetScreenSize({1000, 500});
    CameraControlInput look;
    const auto frame = [&] {
        world.RunFrames(1);
        look.Tick();
    };
    Input().TouchDown(1, {400, 100});
    frame();
    EXPECT_FALSE(look.HasInput()) << "the left half is for moving";
    Input().TouchDown(2, {700, 100});
    frame();
    EXPECT_TRUE(look.HasInput());
    EXPECT_EQ(look.Delta(), Vector2::Zero);
    Input().TouchMove(2, {720, 90});
    frame();
    EXPECT_EQ(look.Delta(), Vector2(20, -10));
    frame();
    EXPECT_EQ(look.Delta(), Vector2::Zero) << "it rests";
    Input().TouchUp(1);
    frame();
    Input().TouchMove(2, {730, 90});
    frame();
    EXPECT_EQ(look.Delta(), Vector2(10, 0)) << "the other thumb may be lifted";
    Input().TouchDown(3, {800, 100});
    frame();
    Input().TouchUp(2);
    frame();
    EXPECT_FALSE(look.HasInput()) << "a finger that was down already does not take over";
    Input().TouchDown(4, {700, 100});
    Input().TouchMove(4, {730, 90});
    frame();
    EXPECT_EQ(look.Delta(), Vector2(30, -10)) << "the mouse moves on in the frame in which it begins to drag";
}

TEST(Map, CountsOpeningsAndMissionSteps) {
    TestWorld world;
    const auto open = [&]() -> Map& {
        return GameObject::Create("map").AddComponent<Map>([](Map& map) {
            map._missionTargetValue = 3;
            map._missionNextLevel = 4;
        });
    };
    DestroyNow(open().gameObject);
    Map& plain = open();
    EXPECT_EQ(Preferences().GetInt("BigCityOpens"), 2);
    for (int i = 0; i < 3; ++i) plain.IncreaseMissionValue(Map::TypeOfMission::Kill);
    EXPECT_EQ(plain.CurrentMissionValue, 0) << "only the other edition has missions";
    DestroyNow(plain.gameObject);

    iOSManager::SetIsIOS(true);
    iOSSaves::SetLastGameType(Map::GameType::Missions);
    Map& map = open();
    map.IncreaseMissionValue(Map::TypeOfMission::Reach);
    for (int i = 0; i < 2; ++i) map.IncreaseMissionValue(Map::TypeOfMission::Kill);
    EXPECT_FALSE(map.IsMissionComplete());
    EXPECT_EQ(iOSSaves::Level(), 1);
    map.IncreaseMissionValue(Map::TypeOfMission::Kill);
    EXPECT_TRUE(map.IsMissionComplete());
    EXPECT_EQ(iOSSaves::Level(), 4);
}

}  // namespace
}  // namespace game
