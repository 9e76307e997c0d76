#include <gtest/gtest.h>

#include <map>
#include <utility>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "engine/audio/AudioListener.h"
#include "engine/render/ParticleSystem.h"
#include "game/vehicles/TestTrack.h"
#include "support/Earphones.h"
#include "vehicles/effects/CarSFX.h"
#include "vehicles/effects/CarVFX.h"
#include "vehicles/effects/LightObject.h"
#include "vehicles/tornado/TornadoActivator.h"
#include "weapons/MuzzleFlash.h"

namespace game {
namespace {

size_t Particles(const GameObject& object) {
    size_t count = 0;
    for (const auto* each : object.GetComponentsInChildren<ParticleSystem>()) count += each->Particles().size();
    return count;
}

TEST(SeenEffects, TornadoesRaiseDustWhileTheyBlow) {
    TestTrack track;
    GameObject& trap = TestTrack::Spawn(GameObjectType::Tornado);
    GameObject& driven = TestTrack::Spawn(GameObjectType::TornadoVehicle, {60, 0.1f, 0});
    track.RunSeconds(2);
    EXPECT_GT(Particles(trap), 5u);
    EXPECT_EQ(Particles(driven), 0u);
    auto& wind = *driven.GetComponent<TornadoActivator>();
    wind.Activate();
    track.RunSeconds(2);
    EXPECT_GT(Particles(driven), 5u);
    wind.Deactivate();
    track.RunSeconds(2);
    EXPECT_EQ(Particles(driven), 0u) << "dust hangs in the air";
}

TEST(SeenEffects, ABatteredEngineSteamsOnSmokesAndBurnsAndALampLeavesShards) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::WhiteCar);
    const auto& car = *object.GetComponent<Trundor::CarController>();
    const auto& looks = *object.GetComponentInChildren<Trundor::CarVFX>();
    track.RunSeconds(0.5);
    const struct {
        float health;
        bool steam, smoke, flames;
    } engines[] = {
        {1, false, false, false}, {0.7f, true, false, false}, {0.45f, false, true, false}, {0.2f, false, true, true}};
    for (const auto& engine : engines) {
        car.EngineDamageableObject->SetHealthPercent(engine.health);
        track.RunSeconds(4);
        EXPECT_EQ(Particles(looks.EngineHealth75Particles->gameObject) > 0, engine.steam) << engine.health;
        EXPECT_EQ(Particles(looks.EngineHealth50Particles->gameObject) > 0, engine.smoke) << engine.health;
        EXPECT_EQ(Particles(looks.EngineHealth25Particles->gameObject) > 0, engine.flames) << engine.health;
    }
    auto& lamp = *object.GetComponentInChildren<Trundor::LightObject>();
    lamp.Kill();
    track.RunSeconds(0.1);
    EXPECT_GT(Particles(lamp.gameObject), 5u);
}

TEST(HeardEffects, TyresScreechWhileTheySlideAndOnlyThen) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::WhiteCar);
    object.AddComponent<AudioListener>();
    auto& driver = TestTrack::GetIn(*object.GetComponent<Trundor::CarController>());
    const auto& sounds = *object.GetComponentInChildren<Trundor::CarSFX>();
    sounds.EngineSource->mute = sounds.OtherEffectsSource->mute = true;  // only its tyres can be heard
    Earphones phones;
    // Returns how often a second the sound wave passes zero: a screech is higher than the noise of rolling.
    const auto listen = [&](double wait) {
        phones.Listen(wait);
        phones.Listen(0.5);
        int passes = 0;
        for (size_t i = 1; i < phones.heard.size(); ++i)
            passes += (phones.heard[i].x < 0) != (phones.heard[i - 1].x < 0);
        EXPECT_GT(phones.Peak(), 0.01f);
        return passes * 2;
    };
    driver.Acceleration = 1;
    EXPECT_LT(listen(6), 1000) << "it rolls";
    driver.HandBrake = true;
    driver.Horizontal = 1;
    EXPECT_GT(listen(0.5), 1000) << "it slides";
    driver.HandBrake = false;
    driver.Horizontal = 0;
    EXPECT_LT(listen(5), 1000) << "it rolls again";
}

// The slip of its tyres jumps up and down in each frame when it begins to drive backwards.
TEST(HeardEffects, APoliceCarThatBacksDoesNotStutter) {
    TestTrack track;
    GameObject& object = TestTrack::Spawn(GameObjectType::PoliceCar);
    auto& driver = TestTrack::GetIn(*object.GetComponent<Trundor::CarController>());
    driver.Acceleration = 1;
    track.RunSeconds(6);
    driver.Acceleration = 0;
    driver.BrakeReverse = 1;
    int changes = 0;
    std::map<const AudioSource*, AudioClipRef> heard;
    for (int frame = 0; frame < 300; ++frame) {
        track.Step(1.0 / 60);
        for (const AudioSource* sound : object.GetComponentsInChildren<AudioSource>(true))
            if (const auto before = std::exchange(heard[sound], sound->clip)) changes += before != sound->clip;
    }
    EXPECT_LE(changes, 4);
}

// The effects reach as far out as the body is wide.
TEST(SeenEffects, SplintersAndRingsGrowWithTheBody) {
    TestTrack track;
    const auto reach = [&](GameObjectType type, Vector3 place) {
        GameObject& object = TestTrack::Spawn(type, place);
        track.RunSeconds(0.5);
        auto& actor = *object.GetComponent<CombatActorBase>();
        actor.health->hitFx->Emit();
        actor.Immortal();
        track.RunSeconds(0.2);
        const float splinter = actor.health->hitFx->transform.LossyScale().y;
        return std::pair(splinter, object.GetTransform().Find("Immortal")->LossyScale().y);
    };
    const auto small = reach(GameObjectType::CameraMan, {});
    const auto giant = reach(GameObjectType::Godzilla, {80, 0.1f, 0});
    EXPECT_GT(giant.first, 3 * small.first);
    EXPECT_GT(giant.second, 3 * small.second);
}

}  // namespace
}  // namespace game
