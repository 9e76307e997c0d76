#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/base/Component.h"
#include "engine/base/Static.h"

namespace engine {

// Corrects the position of the camera rig on the same object, after the rig has chosen it.
class CameraRigStage {
public:
    virtual ~CameraRigStage() = default;
    virtual Vector3 Correct(Vector3 position) = 0;
};

// Carries a camera, or anything else, beside a target and turns it towards what it looks at, after all updates.
class CameraRig : public Component {
public:
    Ref<Transform> follow;  // null: it stays where it is
    Ref<Transform> lookAt;  // null: it keeps its rotation
    // Metres from the target, in the target's directions, or in the world's when `turnsAlong` is off.
    Vector3 followOffset{0, 2, -5};
    Vector3 lookOffset;
    bool turnsAlong = true;
    bool rollsAlong = false;  // when on, the rig rolls with the target that it looks at, which can then fly a loop
    // Seconds of game time, roughly, that it lags behind; 0: not at all.
    float followTime = 0.2f;
    float lookTime = 0.1f;
    // Input axes with which the player turns the rig round its target; empty: the player can't turn it. `turnSpeed` is
    // in degrees for a unit of the axis.
    std::string turnAxis, tiltAxis;
    float turnSpeed = 1;

    // Reads an axis by its name, for all rigs. When empty, the axes of the input devices are read.
    static inline Static<std::function<float(std::string_view axis)>> axisSource;

    // Moves to its place at once, without any lag.
    void Snap();

    void OnEnable() override;  // snaps
    void LateUpdate() override;

private:
    void MoveOn(float step);

    void ReadAxes();

    Vector3 velocity;
    Vector3 free;    // position of the rig before the stages corrected it
    Vector2 turned;  // degrees by which the player has turned the rig, to the right and up
};

}  // namespace engine
