#pragma once

#include <memory>

#include "engine/base/Component.h"
#include "weapons/motion/Spring.h"

namespace engine {
class Animator;
}

// How the view and the weapon react to the player's actions. These are designer's values, which several characters may
// share.
namespace game::Ombrevo::Kestrune {

// The object that a motion moves: the camera, or the arms with the weapon.
enum class MotionType { Camera, Item };

// The place and rotation of the camera or the arms at rest.
struct FeelStateOffset {
    Vector3 offsetLocation;
    SpringSettings springSettingsLocation;
    Vector3 offsetRotation;  // degrees
    SpringSettings springSettingsRotation;
};

// How the camera or the arms react to one axis of input, from -1 to 1.
struct SwayDirection {
    float locationMultiplier = 1;
    std::vector<Curve> locationCurves;
    float rotationMultiplier = 1;
    std::vector<Curve> rotationCurves;
};

struct SwayType {
    SwayDirection horizontal, vertical;
};

// How far the camera or the arms lag behind when the player looks round and walks.
struct SwayData {
    SwayType look, movement;
    SpringSettings springSettings;
};

// All values of the camera or the arms in one stance.
struct FeelState {
    FeelStateOffset offset;
    SwayData swayData;
    ACurves jumpingCurves, fallingCurves, landingCurves;  // over seconds
};

// All values of the camera or the arms, for each stance.
struct Feel {
    FeelState standing, crouching, aiming, running;

    const FeelState& GetState(const Animator& animator) const;
};

// The values of both the camera and the arms.
struct FeelPreset {
    Feel cameraFeel, itemFeel;

    const Feel& GetFeel(MotionType motionType) const;  // throws std::out_of_range for a wrong value
};

// Holds the feel of one character.
class FeelManager : public Component {
public:
    std::shared_ptr<const FeelPreset> preset;

    const FeelPreset* Preset() const { return preset.get(); }
    void SetPreset(std::shared_ptr<const FeelPreset> newPreset) { preset = std::move(newPreset); }
};

}  // namespace game::Ombrevo::Kestrune
