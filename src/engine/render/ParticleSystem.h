#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Event.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace engine {

class ParticleSystem;

struct Particle {
    Vector3 position;  // in the world, or under the object if the system is local
    Vector3 velocity;
    float size = 1;  // at its birth
    float turn = 0;  // degrees
    float spin = 0;  // degrees a second
    Color color;     // at its birth
    float age = 0, lifetime = 1;
    uint32_t seed = 0;  // tells it from all others that live
};

struct ParticleContact {
    Ref<Collider> collider;
    Vector3 point, normal;
    Vector3 velocity;  // of the particle, before it bounced
    uint32_t seed;
};

// Particles of a system touched an object in this frame. The components on both are told (OnParticleCollision).
struct ParticleHit {
    ParticleSystem& system;
    GameObject& other;  // for the system the object that was hit, for that one the system's
    const std::vector<ParticleContact>& contacts;
};

// A value that each particle takes from between two.
struct ParticleRange {
    float low = 0, high = 0;

    ParticleRange() = default;
    ParticleRange(float value) : low(value), high(value) {}
    ParticleRange(float low, float high) : low(low), high(high) {}
};

// Sparks, smoke, water, confetti. It works without a window: what the particles do is data.
class ParticleSystem : public Renderer {
public:
    // Where particles begin and which way they go: from a ball or its surface in all directions; along z from a disc,
    // spread by `angle`; along z from anywhere in a box.
    enum class Shape { Ball, BallSurface, Cone, Box };
    struct Burst {
        float time = 0;             // seconds after the start
        int least = 10, most = 10;  // how many
    };

    bool playOnEnable = true;
    bool loops = true;
    float duration = 5;  // seconds for which it emits, or for one round
    float speed = 1;     // of its time
    bool local = false;  // the particles move with the object

    float rate = 10;  // particles a second
    std::vector<Burst> bursts;
    int most = 1000;  // at one time

    Shape shape = Shape::Cone;
    Vector3 shapeSize{0.2f, 0.2f, 0.2f};  // widths, in metres
    float angle = 25;                     // degrees that the cone leans outwards

    ParticleRange startLifetime{1}, startSpeed{2}, startSize{0.2f}, startTurn, startSpin;
    Color startColor, startColorTo;  // each takes one from between the two
    float gravity = 0;               // part of the world's
    float drag = 0;                  // part of the speed that is lost in a second

    // Multiplied with what a particle was born with, spread evenly over its life.
    std::vector<Color> colorOverLife;
    std::vector<float> sizeOverLife;

    // Layers that the particles bounce off, bit by bit.
    uint32_t collidesWith = 0;
    float bounce = 0.4f;       // part of the speed that is kept
    float lossPerContact = 0;  // part of the lifetime that a contact takes
    bool reportsContacts = false;

    MeshRef mesh;       // each particle is one of these; null: a soft round spot that faces the viewer
    float stretch = 0;  // metres that a spot is drawn out for each metre a second of speed

    // With all systems below this object.
    void Play();
    void Stop(bool clear = false);  // what lives goes on to its end unless it is cleared
    bool IsPlaying() const { return playing; }
    bool IsAlive() const { return playing || !particles.empty(); }

    void Emit(int count);
    // One particle as it is; its seed is chosen if it has none.
    void Emit(Particle particle);

    // Those that live, oldest first.
    const std::vector<Particle>& Particles() const { return particles; }

    // It has stopped and its last particle is gone.
    Event<> OnStopped;

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;
    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

private:
    void Advance(float seconds);
    void Move(Particle& particle, float seconds);
    void ReportContacts();

    std::vector<Particle> particles;
    std::vector<ParticleContact> contacts;
    bool playing = false;
    float time = 0, debt = 0;
    Vector3 lastPosition;
    uint32_t lastSeed = 0;
};

}  // namespace engine
