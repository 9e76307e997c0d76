#pragma once

#include <optional>

#include "engine/base/Component.h"
#include "weapons/motion/Feel.h"

namespace game::Ombrevo::Kestrune {

// Offsets of a weapon from its place in the model, for each stance. Metres and degrees.
struct ItemOffsets {
    Vector3 standingLocation, standingRotation;
    Vector3 aimingLocation, aimingRotation;
    Vector3 runningLocation, runningRotation;
    Vector3 crouchingLocation, crouchingRotation;
    Vector3 actionLocation, actionRotation;  // during reloads and similar actions
};

// How a weapon is lowered in front of a wall.
struct LowerData {
    SpringSettings interpolation;
    Vector3 locationOffset, rotationOffset;
};

// How weapon and camera tilt when the player leans to a side.
struct LeaningData {
    std::optional<ACurves> itemAiming, itemStanding, cameraAiming, cameraStanding;  // over the lean axis, -1 to 1

    const ACurves* GetCurves(MotionType motionType, bool aiming) const;
};

// The recoil of a weapon, over the number of shots in a burst.
struct RecoilData {
    float standingStateMultiplier = 1;
    std::optional<ACurves> standingState;
    float aimingStateMultiplier = 1;
    std::optional<ACurves> aimingState;
};

// The data about a weapon's movements, for motions. Null means that there is no such movement.
class ItemAnimationDataBehaviour : public Component {
public:
    virtual const RecoilData* GetCameraRecoilData() const = 0;
    virtual const RecoilData* GetWeaponRecoilData() const = 0;
    virtual const RecoilData* GetRecoilData(MotionType motionType) const = 0;
    virtual const LowerData* GetLowerData() const = 0;
    virtual const LeaningData* GetLeaningData() const = 0;
    virtual const ItemOffsets* GetItemOffsets() const = 0;
};

// The movements of one weapon in the player's hands. Empty fields cause no movement.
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
