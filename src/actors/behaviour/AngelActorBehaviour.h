#pragma once

#include "actors/behaviour/DefaultActorBehaviour.h"

namespace game {

// Hunts like the default behaviour, but hugs its target instead of striking.
class AngelActorBehaviour : public DefaultActorBehaviour {
public:
    explicit AngelActorBehaviour(CombatActorBase& actor);

    void Enter() override;
    void Exit() override;
    void Tick() override;

protected:
    void LaserAttack() override { Attack(); }
    void Attack() override;
    Transform* GetTarget() override;

private:
    static constexpr double _huggingTime = 2.5;  // real seconds

    void CheckDistToTarget();

    bool _isHugging = false;
    double _huggingStartTime = 0;
};

}  // namespace game
