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

// What a blow to these layers with a strength between the two throws up.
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
    std::vector<CollissionParticles> CollisionParticlesList;  // the first that fits counts
    Ref<TrailRenderer> TrailRef;                              // the pattern for the marks

    Ref<VehicleController> Vehicle;

    void UpdateTrail(Wheel& wheel, bool hasSlip);
    void ResetAllTrails();
    void CollisionStay(VehicleController& vehicle, const Collision& collision);
    void PlayCollisionParticles(VehicleController& vehicle, const Collision& collision);
    void ShowSparks(int layer, Vector3 place, float strength);  // from something of this layer
    ParticleSystem* GetParticlesForCollision(int layer, float magnitude) const;

    void Wake() override;
    void Update() override;
    void OnDestroy() override;

protected:
    int puffs = 0;  // number of puffs from each source in this frame; one at 60 frames a second

private:
    void EmitUnder(const Wheel& wheel, bool skids, float random);
    ParticleSystem* DustOf(const Ref<GameObject>& original);
    TrailRenderer& GetTrail(Vector3 startPos);
    void SetTrailAsFree(TrailRenderer& trail);
    Routine WaitTrail(Ref<TrailRenderer> trail);

    std::unordered_map<Ref<GameObject>, Ref<ParticleSystem>> dusts;  // by their templates
    std::unordered_map<Ref<Wheel>, Ref<TrailRenderer>> ActiveTrails;
    std::vector<Ref<TrailRenderer>> FreeTrails;
    Ref<Transform> ParentForEffects;  // at the top of the scene: marks stay where they are
    double LastCollisionTime = -1e9;
    float puffsDue = 0;
};

}  // namespace game::Trundor
