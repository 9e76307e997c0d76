/*
 * Runs particle systems through the test world's clock and checks emission, movement, ageing and
 * collisions. Make creates a system that emits nothing by itself, and each test then switches on
 * what it needs or emits a single particle by hand. Listener records collision reports, so that
 * what the floor and the system were told can be compared.
 */
#include "engine/render/ParticleSystem.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/physics/BoxCollider.h"
#include "support/TestWorld.h"

using namespace engine;

namespace {

// Can hang on either side of a collision. Contacts pile up over the calls, so a repeated report
// shows as a larger count, while other keeps just the latest object.
struct Listener : Component {
    std::vector<ParticleContact> contacts;
    Ref<GameObject> other;
    void OnParticleCollision(const ParticleHit& hit) override {
        other = hit.other;
        contacts.insert(contacts.end(), hit.contacts.begin(), hit.contacts.end());
    }
};

template <class Prepare> ParticleSystem& Make(Prepare prepare) {
    return GameObject::Create("Effect").AddComponent<ParticleSystem>([&](ParticleSystem& system) {
        // Set before prepare runs, so that a test can still override both.
        system.rate = 0;
        system.startSpeed = 0;
        prepare(system);
    });
}

}  // namespace

TEST(ParticleSystem, EmitsByRateAndInBurstsUntilItsTimeIsOver) {
    TestWorld world;
    int stopped = 0;
    ParticleSystem& system = Make([](ParticleSystem& s) {
        s.rate = 50;
        s.bursts = {{0, 20, 20}, {0.5f, 5, 5}};
        s.duration = 1;
        s.loops = false;
        s.startLifetime = 1.5f;
    });
    system.OnStopped.Add([&] { ++stopped; });
    world.RunFrames(1);
    EXPECT_NEAR(system.Particles().size(), 20, 1);
    world.RunSeconds(1.1);
    // The rate gives 50 over the one second and the bursts add 20 and 5. None has died yet, as
    // each lives for 1.5 s.
    EXPECT_NEAR(system.Particles().size(), 75, 1);
    std::set<uint32_t> seeds;
    for (auto& particle : system.Particles()) seeds.insert(particle.seed);
    EXPECT_EQ(seeds.size(), system.Particles().size());
    EXPECT_FALSE(system.IsPlaying());
    // The event waits for the last particle, not for the end of emission. That particle is born at
    // about 1 s and gone by about 2.5 s.
    EXPECT_EQ(stopped, 0);
    world.RunSeconds(1.6);
    EXPECT_FALSE(system.IsAlive());
    EXPECT_EQ(stopped, 1);

    system.Play();
    world.RunFrames(2);
    EXPECT_GE(system.Particles().size(), 20u);
    // No frame runs before the check, so the living particles must go at once.
    system.Stop(true);
    EXPECT_FALSE(system.IsAlive());
}

TEST(ParticleSystem, MovesParticlesWithTheWorldOrTheObject) {
    TestWorld world;
    for (bool local : {false, true}) {
        ParticleSystem& system = Make([&](ParticleSystem& s) {
            s.local = local;
            s.gravity = 1;
            s.startLifetime = 10;
            s.sizeOverLife = Curve::Linear(0, 1, 1, 0);
            s.colorOverLife = Gradient(Color::White, Color::Red.WithAlpha(0));
        });
        Particle particle;
        particle.velocity = {2, 0, 0};
        particle.size = 3;
        particle.lifetime = 2;
        system.Emit(particle);
        // Moving the object after emitting tells the two modes apart. The stored position is the
        // same in both, but the bounds of the local system move up by 100.
        system.transform.SetPosition({0, 100, 0});
        world.RunSeconds(1);
        ASSERT_EQ(system.Particles().size(), 1u);
        const Particle& now = system.Particles()[0];
        EXPECT_NEAR(now.position.x, 2, 0.1f);
        EXPECT_NEAR(now.position.y, -9.81f / 2, 0.2f);
        EXPECT_NEAR(system.GetBounds().center.y, (local ? 100 : 0) + now.position.y, 0.1f);
        // After 1 s of its 2 s the particle is halfway, which gives 3 * 0.5. Its own lifetime
        // counts here, not startLifetime.
        EXPECT_NEAR(system.SizeNow(now), 1.5f, 0.1f);
        EXPECT_NEAR(system.ColorNow(now).g, 0.5f, 0.05f);
        EXPECT_NEAR(system.ColorNow(now).a, 0.5f, 0.05f);
    }
}

TEST(ParticleSystem, BouncesAndTellsBothSidesWhere) {
    TestWorld world;
    GameObject& floor = GameObject::Create("Floor");
    floor.AddComponent<BoxCollider>().SetSize({10, 1, 10});
    floor.GetTransform().SetPosition({0, -0.5f, 0});
    Listener& onFloor = floor.AddComponent<Listener>();
    ParticleSystem& system = Make([](ParticleSystem& s) {
        s.collidesWith = 1;
        s.bounce = 0.5f;
        s.reportsContacts = true;
    });
    Listener& onSystem = system.gameObject.AddComponent<Listener>();
    Particle particle;
    particle.position = {1, 1, 2};
    particle.velocity = {0, -4, 0};
    particle.lifetime = 10;
    system.Emit(particle);
    const uint32_t seed = system.Particles()[0].seed;
    // From a height of 1 at a speed of 4 the particle lands after 0.25 s.
    ASSERT_TRUE(world.RunUntil([&] { return !onFloor.contacts.empty(); }, 1));
    for (Listener* listener : {&onFloor, &onSystem}) {
        ASSERT_EQ(listener->contacts.size(), 1u);
        EXPECT_EQ(listener->contacts[0].point, Vector3(1, 0, 2));
        EXPECT_EQ(listener->contacts[0].normal, Vector3::Up);
        // A contact holds the velocity from before the bounce; afterwards half of it points
        // upwards, 4 * 0.5 = 2.
        EXPECT_EQ(listener->contacts[0].velocity, Vector3(0, -4, 0));
        EXPECT_EQ(listener->contacts[0].seed, seed);
    }
    EXPECT_EQ(onFloor.other.Get(), &system.gameObject);
    EXPECT_EQ(onSystem.other.Get(), &floor);
    EXPECT_EQ(system.Particles()[0].velocity, Vector3(0, 2, 0));
}
