/*
 * Builds effects from their files and runs them in a test world. Each file must give off particles
 * and die down again, and the weather must keep up with an object that moves. BuildEffect attaches
 * the systems to the object and returns one of them, through which the test plays and stops the
 * effect.
 */
#include "engine/render/ParticleEffect.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/base/Transform.h"
#include "engine/data/Files.h"
#include "support/TestWorld.h"

using namespace engine;

TEST(ParticleEffect, EveryFileMakesParticlesThatEnd) {
    TestWorld world;
    const auto files = Files::List(Files::Asset("effects"), ".json");
    EXPECT_FALSE(files.empty());
    for (auto& file : files) {
        GameObject& object = GameObject::Create(file.stem().string());
        ParticleSystem& first = BuildEffect(file.stem().string(), object);
        const auto systems = object.GetComponentsInChildren<ParticleSystem>();
        first.Play();                                                // some effects start only when they are played
        if (first.rate <= 0 && first.bursts.empty()) first.Emit(1);  // others emit only what the game asks for
        size_t particles = 0;
        for (int frame = 0; frame < 9; ++frame) {
            world.RunFrames(1);
            // Adding up over the frames also catches particles that are gone again before the last
            // one.
            for (auto* system : systems) particles += system->Particles().size();
        }
        EXPECT_GT(particles, 0u) << file;
        first.Stop();
        // Stop was called on the first system only; the others are expected to end too.
        const auto isOver = [&] { return std::ranges::none_of(systems, &ParticleSystem::IsAlive); };
        EXPECT_TRUE(world.RunUntil(isOver, 13)) << file;  // snow and petals take long to fall
    }
    for (auto& entry : world.LogEntries()) EXPECT_LT(entry.kind, LogKind::Error) << entry.text;
}

TEST(ParticleEffect, WhoDrivesFastDoesNotLeaveTheWeatherBehind) {
    for (const char* weather : {"snow", "petals", "ember-rain", "rain"}) {
        TestWorld world;
        GameObject& driver = GameObject::Create("Driver");
        const ParticleSystem& system = BuildEffect(weather, driver);
        const auto ahead = [&] {
            return std::ranges::count_if(system.Particles(), [&](const Particle& particle) {
                const Vector3 way = particle.position - driver.GetTransform().Position();
                return way.y < 5 && way.z > 0 && way.z < 12;
            });
        };
        // The weather gets eight seconds to fill the space before the first count.
        world.RunSeconds(8);
        const auto standing = ahead();
        // 480 steps of 0.5 cover 240, so the stretch of 12 counted at the end lies far from the
        // one counted at first.
        for (int i = 0; i < 480; ++i) {
            driver.GetTransform().SetPosition(driver.GetTransform().Position() + Vector3(0, 0, 0.5f));  // 30 m/s
            world.RunFrames(1);
        }
        // Gives the next check its worth, since half of a tiny count would prove little.
        EXPECT_GT(standing, 50) << weather;
        EXPECT_GT(ahead(), standing / 2) << weather;
    }
}
