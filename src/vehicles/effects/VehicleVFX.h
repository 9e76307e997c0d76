#pragma once

#include <unordered_map>
#include <vector>

#include "engine/base/Component.h"
#include "vehicles/kit/GroundConfig.h"

namespace engine {
class ParticleSystem;
class TrailRenderer;
}  // namespace engine

namespace game::Trundor {

class VehicleController;
class Wheel;

// Particles of a blow to something on these layers, with a strength from the minimum up to the maximum.
struct CollissionParticles {
    Ref<ParticleSystem> Particles;
    uint32_t CollisionLayer = 0;
    float MinMagnitudeCollision = 0, MaxMagnitudeCollision = 0;
};

// Smoke and dust under tyres, the marks that they leave, and sparks of blows.
class VehicleVFX : public Component {
public:
    float MinTimeBetweenCollisions = 0.1f;  // seconds
    Ref<ParticleSystem> DefaultCollisionParticles;
    std::vector<CollissionParticles> CollisionParticlesList;  // the first one that matches is used
    Ref<TrailRenderer> TrailRef;                              // the pattern for the marks of tyres

    Ref<VehicleController> Vehicle;

    void UpdateTrail(Wheel& wheel, bool hasSlip);
    void ResetAllTrails();
    void CollisionStay(VehicleController& vehicle, const Collision& collision);
    void PlayCollisionParticles(VehicleController& vehicle, const Collision& collision);
    void ShowSparks(int layer, Vector3 place, float strength);  // `layer` is that of the thing that was hit
    ParticleSystem* GetParticlesForCollision(int layer, float magnitude) const;

    void Wake() override;
    void Update() override;
    void OnDestroy() override;

protected:
    int puffs = 0;  // puffs that each source emits in this frame; at 60 frames a second it is one

private:
    void EmitUnder(const Wheel& wheel, bool skids, float random);
    ParticleSystem* DustOf(const Ref<GameObject>& original);
    TrailRenderer& GetTrail(Vector3 startPos);
    void SetTrailAsFree(TrailRenderer& trail);
    Routine WaitTrail(Ref<TrailRenderer> trail);

    std::unordered_map<Ref<GameObject>, Ref<ParticleSystem>> dusts;  // keys are their templates
    std::unordered_map<Ref<Wheel>, Ref<TrailRenderer>> ActiveTrails;
    std::vector<Ref<TrailRenderer>> FreeTrails;
    Ref<Transform> ParentForEffects;  // an object at the top of the scene, so that marks stay where they are
    double LastCollisionTime = -1e9;
    float puffsDue = 0;
};

}  // namespace game::Trundor
