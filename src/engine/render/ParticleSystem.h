#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Event.h"
#include "engine/math/Curve.h"
#include "engine/math/Gradient.h"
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
    uint32_t seed = 0;  // tells it from all others of the system; 0: not chosen yet
};

struct ParticleContact {
    Ref<Collider> collider;
    Vector3 point, normal;
    Vector3 velocity;  // of the particle before it bounced
    uint32_t seed = 0;
};

// Particles of a system touched an object in this frame. The components of both are told (OnParticleCollision).
struct ParticleHit {
    ParticleSystem& system;
    GameObject& other;  // for the system's object the one with the collider, for that one the system's
    const std::vector<ParticleContact>& contacts;
};

// What each particle draws between two values.
struct ParticleRange {
    float low = 0, high = 0;

    ParticleRange() = default;
    ParticleRange(float value) : low(value), high(value) {}
    ParticleRange(float low, float high) : low(low), high(high) {}
};

// Sparks, smoke, water, confetti. What the particles do is data and goes on without a window. The scale of the object
// is that of the whole effect.
class ParticleSystem : public Renderer {
public:
    // Where particles begin and which way they go: outwards from within a ball or from its surface; along z from a
    // disc, spread by `angle`; along z from within a box.
    enum class Shape { Ball, BallSurface, Cone, Box };
    struct Burst {
        float time = 0;             // seconds after the start of a round
        int least = 10, most = 10;  // how many
    };

    bool playOnEnable = true;
    bool loops = true;
    float duration = 5;  // seconds for which it emits, or of one round
    float speed = 1;     // of its time
    bool local = false;  // the particles move with the object

    float rate = 10;  // particles a second
    std::vector<Burst> bursts;
    int mostAlive = 1000;

    Shape shape = Shape::Cone;
    Vector3 shapeSize{0.2f, 0.2f, 0.2f};  // full widths; a disc takes x and y
    float angle = 25;                     // degrees that the edge of a cone leans outwards
    Pose shapePlace;                      // below the object

    ParticleRange startLifetime{1}, startSpeed{2}, startSize{0.2f}, startTurn, startSpin;
    Color startColor, startColorTo;  // particles take one from between the two
    float gravity = 0;               // part of the world's
    float drag = 0;                  // part of the speed that is lost in a second

    // Multiplied with what a particle was born with, from 0 (birth) to 1 (death). Without keys nothing changes.
    Gradient colorOverLife;
    Curve sizeOverLife;

    uint32_t collidesWith = 0;  // layers that particles bounce off, bit by bit
    float bounce = 0.4f;        // part of the speed that is kept
    float lossPerContact = 0;   // part of the lifetime that a contact takes
    bool reportsContacts = false;

    MeshRef mesh;       // each particle is one of these, a metre large; null: a spot that faces the viewer
    float stretch = 0;  // metres that a spot is drawn out for each metre a second of its speed

    ParticleSystem();

    // Begins to emit, with all systems below this object. Those that do already go on.
    void Play();
    // What lives goes on to its end, unless it is cleared.
    void Stop(bool clear = false);
    bool IsPlaying() const { return playing; }
    bool IsAlive() const { return playing || !particles.empty(); }

    void Emit(int count);
    void Emit(Particle particle);  // this one, as it is

    // Those that live, the oldest first.
    const std::vector<Particle>& Particles() const { return particles; }
    Color ColorNow(const Particle& particle) const;
    float SizeNow(const Particle& particle) const;

    // It emits no longer and its last particle is gone.
    Event<> OnStopped;

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;
    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

private:
    void Begin();
    void EmitAlong(float seconds);
    void EmitFrom(Vector3 origin, int count);
    // Answers false when the particle's life is over.
    bool Move(Particle& particle, float seconds);
    void ReportContacts();
    void CollectMeshes(DrawList& list) const;

    std::vector<Particle> particles;
    std::vector<ParticleContact> contacts;
    bool playing = false, alive = false;
    float time = 0;  // in this round
    float debt = 0;  // part of a particle that is due
    Vector3 lastPosition;
    uint32_t lastSeed = 0;
};

}  // namespace engine
