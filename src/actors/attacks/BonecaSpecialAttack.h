#pragma once

#include "actors/attacks/MovingBuffSpecialAttack.h"

namespace game {

// A rush that ends by time, with a pose of its own from its second second on.
class BonecaSpecialAttack : public MovingBuffSpecialAttack {
public:
    std::string _idleAnimation = "SuperPower";

    void StartAttack(Transform* target) override;
    void FinishAttack() override;

    void Update() override;

private:
    Routine PoseLater();

    RoutineHandle _playIdleAnimationDelayed;
};

}  // namespace game
