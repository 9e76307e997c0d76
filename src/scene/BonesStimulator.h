#pragma once

#include "engine/base/Component.h"
#include "engine/data/Json.h"
#include "engine/math/Curve.h"

namespace game {

// Settings for loose parts of a body, such as tails, which swing when the body moves. All numbers are from 0 to 1.
struct BonesStimulatorConfig {
    float MovementMuscles = 1;       // how much of the swinging is visible
    float MusclesRapidity = 0.4f;    // how fast it swings
    float Damping = 0.25f;           // how soon the swinging stops
    float Smoothing = 0;             // 1: the part follows very slowly
    float MildRotation = 0;          // 1: the part stays close to its place
    float MotionInfluence = 1;       // how much the part swings when the body moves along
    float RotationSpaceMuscles = 1;  // how much the part swings when the body turns
    bool UseEulerRotation = false;   // the part doesn't twist
    bool EnsureRotation = false;     // for bones that no animation moves: they always return to their first rotation
    float RotationsRapidity = 0.4f, RotationsDamping = 0.25f;  // the same for twisting
    float RotationsSwinginess = 0;                             // how long the twisting goes on
    // Turns StimulatorAmount into the visible part of the swinging; without keys it is used as it is.
    Curve MusclesBlend;
    float MusclesSimulationSpeed = 1;  // speed of time for this simulation

    RECORD_FIELDS(MovementMuscles, MusclesRapidity, Damping, Smoothing, MildRotation, MotionInfluence,
                  RotationSpaceMuscles, UseEulerRotation, EnsureRotation, RotationsRapidity, RotationsDamping,
                  RotationsSwinginess, MusclesSimulationSpeed)
};

// Makes a loose part of a body, such as a tail or a cape, lag behind its animation and swing out.
class BonesStimulator : public Component {
public:
    float StimulatorAmount = 1;     // 0 to 1
    Vector3 hangs = Vector3::Down;  // direction from the joint to the swinging part, in the bone's space
    BonesStimulatorConfig settings;

    void OnEnable() override { resting = true; }
    void OnDisable() override;  // gives the bone back the rotation that the animation set
    void LateUpdate() override;

private:
    // A point that is tied to the bone by a spring.
    struct Weight {
        Vector3 position, speed;
        void Follow(Vector3 rest, float rapidity, float damping, float reach, float time);
    };

    Weight ahead, above;
    Vector3 lastJoint;
    Quaternion lastRest;
    Quaternion animated, shown;  // rotations in the parent: as the animation set it, and as this class left it
    bool resting = true;
};

// Keeps BonesStimulatorHandler from changing the settings of the stimulator on the same object. No scene of the game
// has this component.
class OverrideBonesSettings : public Component {};

// Adds stimulators to the tail, cape and similar bones of a character.
void AddBonesStimulators(GameObject& person);

}  // namespace game
