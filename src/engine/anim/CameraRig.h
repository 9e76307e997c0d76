#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/base/Component.h"
#include "engine/base/Static.h"

namespace engine {

// Has the last word on where the rig beside it stands.
class CameraRigStage {
public:
    virtual ~CameraRigStage() = default;
    virtual Vector3 Correct(Vector3 position) = 0;
};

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
    // With these axes the player turns it round its target; without a name he does not. Degrees a unit.
    std::string turnAxis, tiltAxis;
    float turnSpeed = 1;

    // Reads the axes for all rigs; at first those of the devices.
    static inline Static<std::function<float(std::string_view axis)>> axisSource;

    // Takes its place at once.
    void Snap();

    void OnEnable() override;  // snaps
    void LateUpdate() override;

private:
    void MoveOn(float step);

    void ReadAxes();

    Vector3 velocity;
    Vector3 free;    // where it would stand without its stages
    Vector2 turned;  // by the player: degrees to the right and up
};

}  // namespace engine
