#pragma once

#include <vector>

#include "actors/attacks/AoEDamageArea.h"

namespace game::SpecialAttacks {

// Drills that come out of the ground, strike once and sink back.
class DrillDamageArea : public AoEDamageArea {
public:
    std::vector<Ref<Transform>> _models;          // drills that rise out of the ground and sink back
    std::vector<Ref<Transform>> _modelsToRotate;  // the parts of the drills that spin
    float _rotationSpeed = 100;                   // degrees a second

    void DoAreaDamage() override;

    void Start() override;
    void Update() override;

private:
    static constexpr float _startLocalPosY = -2.8f, _targetLocalPosY = 0;  // metres, while sunk and while risen

    bool _appearing = false;
};

}  // namespace game::SpecialAttacks
