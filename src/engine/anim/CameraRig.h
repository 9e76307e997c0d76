#pragma once

#include "engine/base/Component.h"

namespace engine {

// Carries a camera, or anything else, behind a target and turns it to what it looks at, after all updates.
class CameraRig : public Component {
public:
    Ref<Transform> follow;  // none: it stays where it is
    Ref<Transform> lookAt;  // none: it keeps its rotation
    Vector3 followOffset{0, 2, -5};
    Vector3 lookOffset;           // in the directions of what it looks at
    bool turnsWithTarget = true;  // the follow offset is in the target's directions, else in the world's
    float followTime = 0.2f;      // seconds that it lags behind; 0: none
    float lookTime = 0.1f;

    // Takes its place without a way there.
    void Snap();

    void LateUpdate() override;

private:
    Vector3 velocity;
};

}  // namespace engine
