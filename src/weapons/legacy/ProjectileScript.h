#pragma once

#include "engine/base/Component.h"

namespace engine {
class ParticleSystem;
}

namespace game::Ombrevo::Kestrune::Legacy {

// The projectile of a rocket or grenade launcher. It points where it flies and explodes where it hits.
class ProjectileScript : public Component {
public:
    bool explodeSelf = false;       // explodes after explodeAfter seconds, also without a hit
    bool useConstantForce = false;  // is driven by constantForceSpeed instead of `force`
    float constantForceSpeed = 0;
    float explodeAfter = 0;
    bool hasStartedExplode = false, hasCollided = false;
    Ref<GameObject> explosionPrefab;
    float force = 5000;
    float despawnTime = 30;  // seconds
    float radius = 50;       // metres
    float power = 250;
    bool usesParticles = false;
    Ref<ParticleSystem> smokeParticles, flameParticles;
    float destroyDelay = 0;  // seconds after the hit

    void Start() override;
    void PhysicsStep() override;
    void OnCollisionEnter(const Collision& collision) override;

protected:
    virtual float Push() const { return 0; }  // force on the bodies around the explosion
    virtual bool SetsOffBombs() const { return true; }

private:
    Routine SelfDestruct();
    void Spend();  // hides the projectile; only its smoke stays
    void Reach(Collider& collider);
};

}  // namespace game::Ombrevo::Kestrune::Legacy
