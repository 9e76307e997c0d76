#pragma once

#include "engine/base/Component.h"

namespace game {

// The doll at the far end of the field. Its head turns to watch the players, or away from them.
class RedGreenLightDoll : public Component {
public:
    Ref<Transform> _headTransform;

    void RotateHead(float angle);  // degrees

private:
    float turnedTo = 0;
};

}  // namespace game
