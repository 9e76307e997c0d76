#pragma once

#include <vector>

#include "actors/attacks/SpecialEffect.h"

namespace game::SpecialAttacks {

// A fruit that waits in the hand until Initialize throws it. It follows its target and bursts into pieces on the first
// thing it touches.
class WatermelonProjectile : public SpecialEffect {
public:
    float _speed = 10;  // metres a second
    float _damage = 20;
    Vector3 _rotationSpeed{0, 360, 0};  // degrees a second
    float _explosionForce = 6;          // newton seconds, given to each piece
    float _explosionRadius = 2;         // metres
    std::vector<Ref<Body>> _pieces;
    Ref<GameObject> _watermelonModel, _explosionFx;
    Ref<Collider> _collider;
    Ref<AudioSource> _hitSFX;

    void Initialize(CombatActorBase* source, Transform* target) override;

    void Wake() override;
    void Update() override;
    void OnTriggerEnter(Collider& other) override;

private:
    void Explode(Collider& struck);
    void Damage(Collider& struck);
    Routine Vanish();

    bool _initialized = false, _hasExploded = false;
    double _effectStartTime = 0;  // real seconds
};

}  // namespace game::SpecialAttacks
