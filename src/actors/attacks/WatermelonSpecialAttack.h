#pragma once

#include "actors/attacks/SpawningEffectAttack.h"

namespace game {

namespace SpecialAttacks {
class SpecialEffect;
}

// Throws a fruit that it holds ready in its hand, where nothing is in the way.
class WatermelonSpecialAttack : public SpecialAttacks::SpawningEffectAttack {
public:
    void StartAttack(Transform* target) override;
    void SpawnEffect() override;  // throws it
    void FinishAttack() override;

private:
    bool HasObstacles(const Transform& target) const;

    Ref<SpecialAttacks::SpecialEffect> _watermelon;
};

}  // namespace game
