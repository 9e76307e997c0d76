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
    Vector3 position;  // in the world, or relative to the object if the system is local
    Vector3 velocity;
    float size = 1;  // at its birth
    float turn = 0;  // degrees
    float spin = 0;  // degrees a second
    Color color;     // at its birth
    float age = 0, lifetime = 1;
    uint32_t seed = 0;  // number that no other particle of the system has; 0: Emit chooses one
};

struct ParticleContact {
    Ref<Collider> collider;
    Vector3 point, normal;
    Vector3 velocity;  // of the particle before it bounced
    uint32_t seed = 0;
};

// Particles of a system touched an object in this frame. The components of both objects get this (OnParticleCollision).
struct ParticleHit {
    ParticleSystem& system;
    GameObject& other;  // object with the collider; for the components of that object, the one with the particle system
    const std::vector<ParticleContact>& contacts;
};

// Each particle gets a random value between `low` and `high`.
struct ParticleRange {
    float low = 0, high = 0;

    ParticleRange() = default;
    ParticleRange(float value) : low(value), high(value) {}
    ParticleRange(float low, float high) : low(low), high(high) {}
};

// Emits particles: sparks, smoke, water, confetti. They are simulated without a window too. The object's scale scales
// the whole effect.
class ParticleSystem : public Renderer {
public:
    // Where particles begin and in which direction they fly. Ball and BallSurface: outwards from within a ball or from
    // its surface. Cone: along z from a disc, spread by `angle`. Box: along z from within a box.
    enum class Shape { Ball, BallSurface, Cone, Box };
    struct Burst {
        float time = 0;             // seconds after the start of the system or of a repetition
        int least = 10, most = 10;  // number of particles
    };

    bool playOnEnable = true;
    bool loops = true;
    float duration = 5;  // seconds for which the system emits; if it loops, of one repetition
    float speed = 1;     // factor on time: 2 plays the effect twice as fast
    bool local = false;  // the particles move with the object
    // For weather round somebody who may drive: particles that he leaves behind come again in front of him. They stay
    // within a square as wide as the shape.
    bool surrounds = false;

    float rate = 10;  // particles a second
    std::vector<Burst> bursts;
    int mostAlive = 1000;

    Shape shape = Shape::Cone;
    Vector3 shapeSize{0.2f, 0.2f, 0.2f};  // full widths; the disc of a cone uses x and y
    float angle = 25;                     // degrees by which the edge of a cone leans outwards
    Pose shapePlace;                      // relative to the object

    ParticleRange startLifetime{1}, startSpeed{2}, startSize{0.2f}, startTurn, startSpin;
    Color startColor, startColorTo;  // each particle gets a random colour between these two
    float gravity = 0;               // factor on the world's gravity
    float drag = 0;                  // share of the speed that is lost in a second

    // Factors on a particle's initial colour and size, from 0 (birth) to 1 (death). Without keys nothing changes.
    Gradient colorOverLife;
    Curve sizeOverLife;

    uint32_t collidesWith = 0;  // layers that particles bounce off, one bit each
    float bounce = 0.4f;        // share of the speed that is kept when a particle bounces
    float lossPerContact = 0;   // share of the lifetime that each contact costs
    bool reportsContacts = false;

    MeshRef mesh;       // shape of each particle, a metre large; null: a flat spot that faces the viewer
    float stretch = 0;  // metres by which a spot is drawn out for each metre a second of its speed

    ParticleSystem();

    // Starts to emit, together with all systems below this object. Systems that are emitting already go on.
    void Play();
    // Stops emitting. Particles that exist live to their end, unless `clear` is set.
    void Stop(bool clear = false);
    bool IsPlaying() const { return playing; }
    bool IsAlive() const { return playing || !particles.empty(); }

    void Emit(int count);
    void Emit(Particle particle);  // adds this particle as it is

    // All living particles, the oldest first.
    const std::vector<Particle>& Particles() const { return particles; }
    Color ColorNow(const Particle& particle) const;
    float SizeNow(const Particle& particle) const;

    // Raised when the system has stopped emitting and its last particle is gone.
    Event<> OnStopped;

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;
    void LateUpdate() override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void Begin();
    void EmitAlong(float seconds);
    void EmitFrom(Vector3 origin, int count);
    // Returns false when the particle's life is over.
    bool Move(Particle& particle, float seconds);
    void ReportContacts();
    void CollectMeshes(DrawList& list) const;

    std::vector<Particle> particles;
    std::vector<ParticleContact> contacts;
    bool playing = false, alive = false;
    float time = 0;  // seconds since the start of the repetition
    float debt = 0;  // fraction of a particle that is due but not emitted yet
    Vector3 lastPosition;
    uint32_t lastSeed = 0;
};

}  // namespace engine
