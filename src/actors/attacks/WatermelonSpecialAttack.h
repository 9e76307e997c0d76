#pragma once

#include "actors/attacks/SpawningEffectAttack.h"

namespace game {

namespace SpecialAttacks {
class SpecialEffect;
}

// Throws a fruit that appears in the actor's hand first. Doesn't start if there is an obstacle in the way.
class WatermelonSpecialAttack : public SpecialAttacks::SpawningEffectAttack {
public:
    void StartAttack(Transform* target) override;
    void SpawnEffect() override;  // throws the fruit
    void FinishAttack() override;

private:
    bool HasObstacles(const Transform& target) const;

    Ref<SpecialAttacks::SpecialEffect> _watermelon;
};

}  // namespace game
