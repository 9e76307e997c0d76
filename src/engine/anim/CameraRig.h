#pragma once

#include "engine/base/Component.h"

namespace engine {

// Carries a camera, or anything else, beside a target and turns it to what it looks at, after all updates.
class CameraRig : public Component {
public:
    Ref<Transform> follow;  // none: it stays where it is
    Ref<Transform> lookAt;  // none: it keeps its rotation
    // In the directions of the target, or in the world's when it does not turn along.
    Vector3 followOffset{0, 2, -5};
    Vector3 lookOffset;
    bool turnsAlong = true;
    bool rollsAlong = false;  // what it looks at also says where up is: it can fly a loop
    // Seconds, roughly, that it lags behind; 0: not at all. Game time.
    float followTime = 0.2f;
    float lookTime = 0.1f;

    // Takes its place at once.
    void Snap();

    void OnEnable() override;  // snaps
    void LateUpdate() override;

private:
    void MoveOn(float step);

    Vector3 velocity;
};

}  // namespace engine
