#pragma once

#include <string_view>
#include <vector>

#include "engine/base/Routine.h"
#include "scene/BonesStimulator.h"

namespace game {

// Gives all loose parts of a character the same settings, and switches them off while it is a ragdoll,
// frozen or far away.
class BonesStimulatorHandler : public Component {
public:
    static constexpr std::string_view ConfigPath = "Configs/BonesStimulatorConfig";

    void Initialize();  // finds all loose parts and switches them off
    void OnRagdollActivated();
    void OnRagdollDeactivated();
    void EnableStimulator();
    void DisableStimulator() { SwitchAll(false); }
    void SetupMainCamera();

    void Wake() override { Initialize(); }
    void Start() override { StartRoutine(Begin()); }
    void Update() override;

private:
    static constexpr float _checkDistanceInterval = 1;  // real seconds
    static constexpr float _maxDistance = 70;

    bool IsFrozen() const;
    Routine Begin();
    Routine EnableBonesPhysics();
    void SwitchAll(bool on);
    void SetAmount(float amount);

    std::vector<Ref<BonesStimulator>> _bonesStimulators;
    Ref<Transform> _cameraTransform;
    double _lastCheckDistanceTime = 0;
    bool _mapIsLoaded = false;
    bool _isEnabled = true;
    bool _isRagdolled = false;
};

}  // namespace game
