#pragma once

#include <memory>

#include "engine/base/Component.h"
#include "weapons/motion/Spring.h"

namespace engine {
class Animator;
}

// How the view answers to what the player does: designer's values that many characters may share.
namespace game::Ombrevo::Kestrune {

// Which rig a motion moves: the eyes or the arms with the weapon.
enum class MotionType { Camera, Item };

// Where a rig rests.
struct FeelStateOffset {
    Vector3 offsetLocation;
    SpringSettings springSettingsLocation;
    Vector3 offsetRotation;  // degrees
    SpringSettings springSettingsRotation;
};

// How a rig answers to one axis of input, -1 to 1.
struct SwayDirection {
    float locationMultiplier = 1;
    std::vector<Curve> locationCurves;
    float rotationMultiplier = 1;
    std::vector<Curve> rotationCurves;
};

struct SwayType {
    SwayDirection horizontal, vertical;
};

// How a rig lags behind when the player looks round and walks.
struct SwayData {
    SwayType look, movement;
    SpringSettings springSettings;
};

// A rig in one stance.
struct FeelState {
    FeelStateOffset offset;
    SwayData swayData;
    ACurves jumpingCurves, fallingCurves, landingCurves;  // over seconds
};

// A rig in all stances.
struct Feel {
    FeelState standing, crouching, aiming, running;

    const FeelState& GetState(const Animator& animator) const;
};

// Both rigs.
struct FeelPreset {
    Feel cameraFeel, itemFeel;

    const Feel& GetFeel(MotionType motionType) const;  // throws std::out_of_range for what is neither
};

// Says which feel the character has.
class FeelManager : public Component {
public:
    std::shared_ptr<const FeelPreset> preset;

    const FeelPreset* Preset() const { return preset.get(); }
    void SetPreset(std::shared_ptr<const FeelPreset> newPreset) { preset = std::move(newPreset); }
};

}  // namespace game::Ombrevo::Kestrune
