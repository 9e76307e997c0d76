/*
 * Picks the lean curves for camera or arms, aiming or not, and returns null where the weapon has
 * none.
 */
#include "weapons/motion/ItemAnimationData.h"

namespace game::Ombrevo::Kestrune {

const ACurves* LeaningData::GetCurves(MotionType motionType, bool aiming) const {
    const auto& curves = motionType == MotionType::Camera ? (aiming ? cameraAiming : cameraStanding)
                                                          : (aiming ? itemAiming : itemStanding);
    return curves ? &*curves : nullptr;
}

}  // namespace game::Ombrevo::Kestrune
