#pragma once

#include "actors/attacks/MovingBuffSpecialAttack.h"

namespace game {

// A rush that ends after a fixed time. After its first second the actor takes a pose of its own.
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
