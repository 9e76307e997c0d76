#pragma once

#include "engine/base/Component.h"

namespace game {

// Tilts a body as if its top hung on a spring: it lags behind when the object moves, and swings out.
class SwingingBody : public Component {
public:
    Ref<Transform> _body;
    Ref<Transform> _rootStabilizer;  // where the top wants to be
    Ref<Transform> _topStabilizer;   // where it is
    float mass = 1;
    float multiplier = 10;
    bool _clampXPos = true;

    void OnEnable() override { _stabPOS = transform.Position(); }
    void Update() override;

private:
    Vector3 _stabPOS, _stabVEL;
};

}  // namespace game
