#pragma once

#include "engine/math/Quaternion.h"
#include "engine/physics/Body.h"
#include "engine/render/ParticleSystem.h"
#include "scene/ErasedWithMap.h"

namespace game {

class CombatActorHealth;

// A ball of lightning that rolls about by itself and avoids obstacles. It hurts all actors near it and passes through
// the player.
class LightningBallProjectile : public Component, public ErasedWithMap {
public:
    Ref<ParticleSystem> fx;
    Ref<GameObject> hitFx;  // played at each actor that it hits
    Ref<Collider> collider;
    Ref<AudioSource> hitSound;
    float speed = 4;  // metres a second, used only without physics
    bool usePhysics = true;
    float speedPhysics = 80, scaleTime = 0.4f;  // the ball has double speed for its first scaleTime real seconds
    float lifeTime = 18;                        // real seconds
    float rotationSpeed = 90;                   // degrees a second
    float changeDirectionMinInterval = 2.5f, changeDirectionMaxInterval = 4;
    float maxAngleOffset = 50;
    float avoidanceCheckDistance = 2, avoidanceAngle = 90;
    float waitAttack = 0.5f;  // real seconds between two shocks
    int damage = 10;

    void Activate(Vector3 forward);
    void Remove() { Destroy(gameObject); }

    void Start() override;
    void Update() override;
    void PhysicsStep() override;

private:
    bool IsWayClear() const;
    bool IsStarting() const;
    void Wander();
    void TurnBy(float degrees);
    void Zap();

    Ref<Body> rb;
    double startTime = 0;
    Quaternion targetRotation;
    float changeDirectionInterval = 0, timer = 0;
    float avoidDir = 1;  // side to which it avoids obstacles: 1 or -1
    float defaultYPos = 0;
    double waitAttackStart = -1;
};

}  // namespace game
