#pragma once

#include <memory>

#include "weapons/ArmsAnimation.h"
#include "weapons/motion/Feel.h"
#include "weapons/motion/ItemAnimationData.h"

// The designer's values for the first-person view.
namespace game::Ombrevo::Kestrune {

// The places of a weapon in front of the player's eyes, and its rotations, for one way of holding it.
struct Holding {
    ArmsStyle::Hold hold = ArmsStyle::Hold::TwoHands;
    Vector3 standing, running, runningTurn;
    Vector3 aiming;                   // correction while aiming; the sights come to the eye without it
    Vector3 standingTurn{-1, -4, 0};  // turns the weapon towards the point that the player looks at
};

Holding HoldingOf(std::string_view name);
std::shared_ptr<const FeelPreset> MakeFeelPreset();
// `sight` is the height of the sights above the grip, `kick` the strength of the recoil.
void SetAnimationData(ItemAnimationData& data, const Holding& holding, float sight, float kick);

}  // namespace game::Ombrevo::Kestrune
