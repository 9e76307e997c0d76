#pragma once

#include <optional>

#include "engine/base/Component.h"
#include "weapons/motion/Feel.h"

namespace game::Ombrevo::Kestrune {

// Where a weapon is held, from where it hangs by itself: metres and degrees.
struct ItemOffsets {
    Vector3 standingLocation, standingRotation;
    Vector3 aimingLocation, aimingRotation;
    Vector3 runningLocation, runningRotation;
    Vector3 crouchingLocation, crouchingRotation;
    Vector3 actionLocation, actionRotation;  // during reloads and the like
};

// How it is lowered before a wall.
struct LowerData {
    SpringSettings interpolation;
    Vector3 locationOffset, rotationOffset;
};

// How it tilts when the player leans to a side.
struct LeaningData {
    std::optional<ACurves> itemAiming, itemStanding, cameraAiming, cameraStanding;  // over the lean axis

    const ACurves* GetCurves(MotionType motionType, bool aiming) const;
};

// The kick of a shot, over the number of shots of a burst.
struct RecoilData {
    float standingStateMultiplier = 1;
    std::optional<ACurves> standingState;
    float aimingStateMultiplier = 1;
    std::optional<ACurves> aimingState;
};

// How a weapon moves, as the motions ask. Null: that does not move it.
class ItemAnimationDataBehaviour : public Component {
public:
    virtual const RecoilData* GetCameraRecoilData() const = 0;
    virtual const RecoilData* GetWeaponRecoilData() const = 0;
    virtual const RecoilData* GetRecoilData(MotionType motionType) const = 0;
    virtual const LowerData* GetLowerData() const = 0;
    virtual const LeaningData* GetLeaningData() const = 0;
    virtual const ItemOffsets* GetItemOffsets() const = 0;
};

// How one weapon moves in the player's hands. Parts that are absent do not move it.
class ItemAnimationData : public ItemAnimationDataBehaviour {
public:
    std::optional<ItemOffsets> itemOffsets;
    std::optional<LowerData> lowerData;
    std::optional<LeaningData> leaningData;
    std::optional<RecoilData> cameraRecoilData, weaponRecoilData;

    const RecoilData* GetCameraRecoilData() const override { return Get(cameraRecoilData); }
    const RecoilData* GetWeaponRecoilData() const override { return Get(weaponRecoilData); }
    const RecoilData* GetRecoilData(MotionType motionType) const override {
        return motionType == MotionType::Item ? GetWeaponRecoilData() : GetCameraRecoilData();
    }
    const LowerData* GetLowerData() const override { return Get(lowerData); }
    const LeaningData* GetLeaningData() const override { return Get(leaningData); }
    const ItemOffsets* GetItemOffsets() const override { return Get(itemOffsets); }

private:
    template <class T> static const T* Get(const std::optional<T>& data) { return data ? &*data : nullptr; }
};

}  // namespace game::Ombrevo::Kestrune
