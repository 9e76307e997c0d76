/*
 * Picks the set of values for the camera or the arms, and within it the one for the stance.
 */
#include "weapons/motion/Feel.h"

#include <stdexcept>

#include "engine/anim/Animator.h"
#include "weapons/AHashes.h"

namespace game::Ombrevo::Kestrune {

// Running wins over aiming, and aiming over crouching. OffsetMotion compares the address of the
// result, so it must stay a reference to a member.
const FeelState& Feel::GetState(const Animator& animator) const {
    if (animator.GetBool(AHashes::Running)) return running;
    if (animator.GetBool(AHashes::Aim)) return aiming;
    if (animator.GetBool(AHashes::Crouching)) return crouching;
    return standing;
}

const Feel& FeelPreset::GetFeel(MotionType motionType) const {
    switch (motionType) {
        case MotionType::Camera: return cameraFeel;
        case MotionType::Item: return itemFeel;
    }
    throw std::out_of_range("no feel for this type of motion");
}

}  // namespace game::Ombrevo::Kestrune
