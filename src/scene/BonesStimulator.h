#pragma once

#include "engine/base/Component.h"
#include "engine/data/Json.h"
#include "engine/math/Curve.h"

namespace game {

// How loose parts of a body follow its movement. Numbers are from 0 to 1.
struct BonesStimulatorConfig {
    float MovementMuscles = 1;       // how much of the swing is to be seen
    float MusclesRapidity = 0.4f;    // how fast it swings
    float Damping = 0.25f;           // how soon it comes to rest
    float Smoothing = 0;             // 1 is sluggish
    float MildRotation = 0;          // 1 keeps it near its place
    float MotionInfluence = 1;       // how much the body's way throws it
    float RotationSpaceMuscles = 1;  // how much the body's turns do
    bool UseEulerRotation = false;   // it does not twist
    bool EnsureRotation = false;     // no animation moves this bone: it always returns to where it was at first
    float RotationsRapidity = 0.4f, RotationsDamping = 0.25f;  // the same for twisting
    float RotationsSwinginess = 0;                             // how long that goes on
    Curve MusclesBlend;                // from the strength to the part that is seen, if it has keys
    float MusclesSimulationSpeed = 1;  // of time

    RECORD_FIELDS(MovementMuscles, MusclesRapidity, Damping, Smoothing, MildRotation, MotionInfluence,
                  RotationSpaceMuscles, UseEulerRotation, EnsureRotation, RotationsRapidity, RotationsDamping,
                  RotationsSwinginess, MusclesSimulationSpeed)
};

// A loose part of a body (a tail, a cape): it lags behind what the animation does with its bone, and swings out.
class BonesStimulator : public Component {
public:
    float StimulatorAmount = 1;     // 0 to 1
    Vector3 hangs = Vector3::Down;  // the way from the joint to what swings, in the bone
    BonesStimulatorConfig settings;

    void OnEnable() override { resting = true; }
    void OnDisable() override;  // back as the animation has it
    void LateUpdate() override;

private:
    // A point that hangs on the bone by a spring.
    struct Weight {
        Vector3 position, speed;
        void Follow(Vector3 rest, float rapidity, float damping, float reach, float time);
    };

    Weight ahead, above;
    Vector3 lastJoint;
    Quaternion lastRest;
    Quaternion animated, shown;  // in the parent: as the animation has it, and as this class left it
    bool resting = true;
};

// A stimulator beside this one keeps its own settings. No scene of the game has it.
class OverrideBonesSettings : public Component {};

// Makes the tail, cape and the like of a person swing.
void AddBonesStimulators(GameObject& person);

}  // namespace game
