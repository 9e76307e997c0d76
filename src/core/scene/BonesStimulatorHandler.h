#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/data/Json.h"
#include "engine/math/Curve.h"

namespace game {

// How strongly and how quickly loose parts of a body follow its movement.
struct BonesStimulatorConfig {
    float MovementMuscles = 0.5f, MusclesRapidity = 0.5f, Damping = 0.5f, Smoothing = 0.2f, MildRotation = 0.5f;
    float MotionInfluence = 1, RotationSpaceMuscles = 0.5f;
    bool UseEulerRotation = false, EnsureRotation = false;
    float RotationsRapidity = 0.5f, RotationsDamping = 0.5f, RotationsSwinginess = 0.5f;
    Curve MusclesBlend;
    float MusclesSimulationSpeed = 1;

    RECORD_FIELDS(MovementMuscles, MusclesRapidity, Damping, Smoothing, MildRotation, MotionInfluence,
                  RotationSpaceMuscles, UseEulerRotation, EnsureRotation, RotationsRapidity, RotationsDamping,
                  RotationsSwinginess, MusclesSimulationSpeed)
};

// Settings of a loose part of the body. Nothing moves by them yet.
class BonesStimulator : public Component {
public:
    float StimulatorAmount = 1;  // 0 to 1
    BonesStimulatorConfig settings;
};

// A stimulator beside this one keeps its own settings.
class OverrideBonesSettings : public Component {};

// Gives all loose parts of a character the same settings, and switches them off while it is a ragdoll or far away.
class BonesStimulatorHandler : public Component {
public:
    static constexpr std::string_view ConfigPath = "Configs/BonesStimulatorConfig";

    void Initialize();
    void OnRagdollActivated();
    void OnRagdollDeactivated();
    void EnableStimulator();
    void DisableStimulator() { SwitchAll(false); }
    void SetupMainCamera();

    void Wake() override;
    void Start() override { StartRoutine(Begin()); }
    void Update() override;

private:
    static constexpr float _checkDistanceInterval = 1;  // real seconds
    static constexpr float _maxDistance = 70;

    Routine Begin();
    Routine EnableBonesPhysics();
    void SwitchAll(bool on);
    void SetAmount(float amount);

    std::vector<Ref<BonesStimulator>> _bonesStimulators;
    Ref<Transform> _cameraTransform;
    double _lastCheckDistanceTime = 0;
    bool _isEnabled = true;
    bool _isRagdolled = false;
};

}  // namespace game
