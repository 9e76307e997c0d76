#pragma once

#include "engine/base/Component.h"

namespace game {

// Follows an object and keeps looking at it.
class LookAtObject : public Component {
public:
    Ref<Transform> target;
    Vector3 offset;           // from the target to the point that it looks at
    float rotationSpeed = 5;  // part of the remaining angle that it turns in a second
    float moveSpeed = 2;      // metres a second
    Vector3 moveOffset;       // from the place that it moves to, to the target

    void Update() override;
};

}  // namespace game
