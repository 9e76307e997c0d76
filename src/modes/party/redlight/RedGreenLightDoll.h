#pragma once

#include "engine/base/Component.h"

namespace game {

// Watches the field from its far end, or looks away.
class RedGreenLightDoll : public Component {
public:
    Ref<Transform> _headTransform;

    void RotateHead(float angle);  // degrees

private:
    float turnedTo = 0;
};

}  // namespace game
