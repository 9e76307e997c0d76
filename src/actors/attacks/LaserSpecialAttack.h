#pragma once

#include <string>

#include "actors/ActorBeams.h"
#include "actors/attacks/SpecialAttack.h"

namespace game {

class ActorAnimator;

// Beams that burn the target for a while.
class LaserSpecialAttack : public SpecialAttacks::SpecialAttack {
public:
    ActorBeams beams;
    std::string _animationName;     // a trigger of the animator
    float _attacksInterval = 0.2f;  // real seconds between two damages, whatever the number of beams that hit
    float _damagePerTime = 2;
    Ref<AudioSource> _sfx;

    void Tick(Transform* target) override;
    void StartAttack(Transform* target) override;
    void FinishAttack() override;

    void Start() override;
    void Update() override;

private:
    void Damage(Transform& target);

    Ref<ActorAnimator> _animator;
    double _lastDamameDealtTime = 0;  // real seconds
    bool aimed = false;               // Tick was called since the last frame
};

}  // namespace game
