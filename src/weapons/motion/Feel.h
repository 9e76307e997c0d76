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

struct FeelStateOffset {
    Vector3 offsetLocation;
    SpringSettings springSettingsLocation;
    Vector3 offsetRotation;  // degrees
    SpringSettings springSettingsRotation;
};

struct SwayDirection {
    float locationMultiplier = 1;
    std::vector<Curve> locationCurves;
    float rotationMultiplier = 1;
    std::vector<Curve> rotationCurves;
};

struct SwayType {
    SwayDirection horizontal, vertical;
};

struct SwayData {
    SwayType look, movement;
    SpringSettings springSettings;
};

struct FeelState {
    FeelStateOffset offset;
    SwayData swayData;
    ACurves jumpingCurves, fallingCurves, landingCurves;  // over seconds
};

struct Feel {
    FeelState standing, crouching, aiming, running;

    const FeelState& GetState(const Animator& animator) const;
};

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
