#pragma once

#include "engine/anim/Ease.h"
#include "engine/base/Component.h"
#include "engine/math/Vector.h"

namespace game {

// Moves a sign in a circle round its place, slowly at the beginning of each period.
class CircularUiMover : public Component {
public:
    float _radius = 50;    // canvas units
    float _duration = 2;   // seconds of a period
    float _baseSpeed = 1;  // radians a second
    float _minSpeedMultiplier = 0.2f;
    engine::Ease _ease = engine::Ease::InOutSine;

    void Start() override;
    void Update() override;

private:
    Vector2 _center;
    float _angle = 0, _time = 0;
};

}  // namespace game
