#pragma once

#include <string>

#include "actors/attacks/SpecialAttack.h"

namespace game {
class ActorAnimator;
class ActorNavMeshAgent;
class AnimationEventsHandler;
}  // namespace game

namespace game::SpecialAttacks {

// An attack that spawns an effect: at once, or at the right moment of the actor's animation. The actor stands still
// meanwhile.
class SpawningEffectAttack : public SpecialAttack {
public:
    // --- Designer's values ---
    Ref<GameObject> _spawnedEffect;  // the original of the effect, with SpecialEffect components
    Ref<Transform> _spawnPoint;      // null: the attack's own position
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
    void Release();  // called by the animation
    Ref<ActorAnimator> _animator;
    Ref<ActorNavMeshAgent> _actorNavMeshAgent;
};

}  // namespace game::SpecialAttacks
