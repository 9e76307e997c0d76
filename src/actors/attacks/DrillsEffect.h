#pragma once

#include <vector>

#include "actors/attacks/SpecialEffect.h"

namespace game {

// Several areas with drills, each placed on the ground below it.
class DrillsEffect : public SpecialAttacks::SpecialEffect {
public:
    std::vector<Ref<Transform>> _drills;

    void Start() override;
    void Update() override;

private:
    double _startTime = 0;  // real seconds
};

}  // namespace game
