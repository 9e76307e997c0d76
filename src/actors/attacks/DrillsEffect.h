#pragma once

#include <vector>

#include "actors/attacks/SpecialEffect.h"

namespace game {

// Several drill areas, each put on the ground where it stands.
class DrillsEffect : public SpecialAttacks::SpecialEffect {
public:
    std::vector<Ref<Transform>> _drills;

    void Start() override;
    void Update() override;

private:
    double _startTime = 0;  // real seconds
};

}  // namespace game
