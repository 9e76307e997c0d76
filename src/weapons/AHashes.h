#pragma once

#include "engine/anim/AnimatorName.h"

namespace game::Ombrevo::Kestrune {

// Names of the parameters of the first-person arms' animator.
struct AHashes {
    static constexpr AnimatorName Leaning = "Leaning", Aim = "Aim", Crouching = "Crouching",
                                  LeaningInput = "Leaning Input", Stop = "Stop", Reloading = "Reloading",
                                  Inspecting = "Inspecting", Meleeing = "Meleeing", Grenading = "Grenading",
                                  Bolt = "Bolt Action", Holstering = "Holstering", Holstered = "Holstered",
                                  Running = "Running", Lowered = "Lowered", AlphaActionOffset = "Alpha Action Offset",
                                  AlphaIKHandLeft = "Alpha IK Hand Left", AlphaIKHandRight = "Alpha IK Hand Right",
                                  AimingAlpha = "Aiming", Movement = "Movement", LeaningForward = "Leaning Forward",
                                  AimingSpeedMultiplier = "Aiming Speed Multiplier", Turning = "Turning",
                                  Horizontal = "Horizontal", Vertical = "Vertical",
                                  PlayRateLocomotionForward = "Play Rate Locomotion Forward",
                                  PlayRateLocomotionSideways = "Play Rate Locomotion Sideways",
                                  PlayRateLocomotionBackwards = "Play Rate Locomotion Backwards",
                                  PlayRateLocomotion = "Play Rate Locomotion";
};

}  // namespace game::Ombrevo::Kestrune
