#include <gtest/gtest.h>

#include <set>

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "game/weapons/PlayerScene.h"
#include "player/Character.h"
#include "weapons/events/FootstepPlayer.h"
#include "weapons/kit/AudioManagerService.h"
#include "weapons/kit/Bootstraper.h"
#include "weapons/kit/GameModeService.h"
#include "weapons/kit/TimeHandler.h"

using namespace engine;
using namespace game;
using namespace game::Ombrevo::Kestrune;

static int Sounds() { return int(FindComponents<AudioSource>().size()); }

TEST(KitServices, OfflineAndOnlineKitHaveTheirOwn) {
    TestWorld world;
    auto& offline = Bootstraper::Get<IGameModeService>();
    EXPECT_EQ(&Bootstraper::Get<IGameModeService>(), &offline);
    EXPECT_NE(&OmbrevoCOnline::Kestrune::Bootstraper::Get<IGameModeService>(), &offline);
    EXPECT_EQ(offline.GetPlayerCharacter(), nullptr);

    ServiceLocator::Current().Register<IGameModeService>(std::make_shared<GameModeService>());
    EXPECT_TRUE(world.Logged(LogKind::Error, "IGameModeService which is already registered"));
    EXPECT_EQ(&Bootstraper::Get<IGameModeService>(), &offline);
    ServiceLocator::Current().Unregister<IGameModeService>();
    EXPECT_THROW(Bootstraper::Get<IGameModeService>(), std::logic_error);
}

TEST(KitServices, ASoundCleansUpAfterItselfOnlyIfAsked) {
    TestWorld world;
    auto& sounds = Bootstraper::Get<IAudioManagerService>();
    const auto clip = MakeSound("click");
    sounds.PlayOneShot(nullptr);
    EXPECT_EQ(Sounds(), 0);
    sounds.PlayOneShot(clip);
    sounds.PlayOneShot(clip, {.automaticCleanup = false});
    EXPECT_EQ(Sounds(), 2);
    world.RunRealSeconds(clip->Length() + 0.2);
    EXPECT_EQ(Sounds(), 1);

    // The delay counts in game time.
    Time().SetScale(0);
    sounds.PlayOneShotDelayed(clip, {}, 0.1f);
    world.RunRealSeconds(1);
    EXPECT_EQ(Sounds(), 1);
    Time().SetScale(1);
    world.RunRealSeconds(0.15);
    EXPECT_EQ(Sounds(), 2);
}

TEST(TimeHandler, KeepsTheScaleBetweenNothingAndAll) {
    TestWorld world;
    auto& handler = GameObject::Create("Time").AddComponent<TimeHandler>();
    const ActionContext performed{nullptr, ActionPhase::Performed, {}, 0};
    handler.Change(0.05f);
    handler.OnDecrease(performed);
    EXPECT_EQ(Time().Scale(), 0);
    handler.Change(0.95f);
    handler.OnIncrease(performed);
    EXPECT_EQ(Time().Scale(), 1);
    handler.OnToggle(performed);
    EXPECT_EQ(Time().Scale(), 0);
    handler.OnToggle(performed);
    EXPECT_EQ(Time().Scale(), 1);
}

TEST(FootstepPlayer, WalkingTurnsIntoRunningWithoutAPause) {
    PlayerScene scene;
    const auto& steps = *FindComponent<FootstepPlayer>();
    const auto go = [&](double seconds) {
        for (int frame = 0; frame < int(seconds * 60); ++frame) {
            scene.player.axisMovement = {0, 1};
            scene.Step(1.0 / 60);
        }
    };
    go(1);
    ASSERT_TRUE(steps.audioSource->IsPlaying());
    const float before = steps.audioSource->Time();
    scene.player.OnTryRun({nullptr, ActionPhase::Started, {}, 0});
    go(0.1);
    EXPECT_GT(steps.audioSource->Time(), before * 0.6f);
    float longest = 0;
    for (int i = 0; i < 40; ++i) {
        go(0.05);
        longest = std::max(longest, steps.audioSource->Time());
    }
    EXPECT_LE(longest, steps.audioClipRunning->Length()) << "one still hears him walk";
}

TEST(FootstepPlayer, StepsSoundLikeTheGround) {
    PlayerScene scene;
    const auto& steps = *FindComponent<FootstepPlayer>();
    GameObject& floor = scene.AddWall({0, -0.4f, 0}, {60, 0.82f, 60});
    std::set<std::vector<int16_t>> heard;
    for (const char* ground : {"Concrete", "Wood", "Dirt", "Water", "Train"}) {
        floor.SetTag(ground);
        for (int frame = 0; frame < 30; ++frame) {
            scene.player.axisMovement = {0, 1};
            scene.Step(1.0 / 60);
        }
        EXPECT_TRUE(steps.audioSource->IsPlaying()) << ground;
        EXPECT_TRUE(heard.insert(steps.audioSource->clip->Samples()).second) << ground;
    }
}
