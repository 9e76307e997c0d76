#pragma once

#include "engine/base/Component.h"

namespace game {

// Tilts a body as if its top hung on a spring: the top lags behind when the object moves, and then swings.
class SwingingBody : public Component {
public:
    Ref<Transform> _body;
    Ref<Transform> _rootStabilizer;  // place of the top at rest
    Ref<Transform> _topStabilizer;   // place of the top now
    float mass = 1;
    float multiplier = 10;
    bool _clampXPos = true;

    void OnEnable() override { _stabPOS = transform.Position(); }
    void Update() override;

private:
    Vector3 _stabPOS, _stabVEL;
};

}  // namespace game
