#pragma once

#include "engine/base/Component.h"

namespace game {

// Lets the body of a cart lean and wobble behind its wheels.
class CartStabilizer : public Component {
public:
    Ref<Transform> _body;
    Ref<Transform> _rootStabilizer;  // moves with the wheels
    Ref<Transform> _topStabilizer;   // lags behind the wheels
    float _tiltMultiplier = 2.5f, _mass = 1;

    void OnEnable() override;
    void Update() override;

private:
    Vector3 _stabPOS, _stabVEL;
};

}  // namespace game
