#pragma once

#include <string>

#include "actors/attacks/SpecialAttack.h"

namespace game {
class ActorAnimator;
class ActorNavMeshAgent;
class AnimationEventsHandler;
}  // namespace game

namespace game::SpecialAttacks {

// An attack that puts something into the world: at once, or when the actor's animation has come to it. The actor stands
// still meanwhile.
class SpawningEffectAttack : public SpecialAttack {
public:
    // --- Designer's values ---
    Ref<GameObject> _spawnedEffect;  // the original, with SpecialEffects
    Ref<Transform> _spawnPoint;      // none: the attack's own place
    bool _triggeredByAnimation = false;
    std::string _animationName;  // a trigger of the animator
    Ref<AnimationEventsHandler> _animationEventsHandler;

    void StartAttack(Transform* target) override;
    virtual void SpawnEffect();

    void OnEnable() override;
    void OnDisable() override;
    void Start() override;
    void Update() override;

protected:
    void Release();  // the animation has come to it
    Ref<ActorAnimator> _animator;
    Ref<ActorNavMeshAgent> _actorNavMeshAgent;
};

}  // namespace game::SpecialAttacks
