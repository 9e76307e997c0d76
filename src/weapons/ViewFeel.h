#pragma once

#include <memory>

#include "weapons/ArmsAnimation.h"
#include "weapons/motion/Feel.h"
#include "weapons/motion/ItemAnimationData.h"

// The designer's values of the first-person view.
namespace game::Ombrevo::Kestrune {

// Where the right hand holds a kind of weapon, from the eyes, and how the weapon is turned.
struct Holding {
    ArmsStyle::Hold hold = ArmsStyle::Hold::TwoHands;
    Vector3 standing, running, runningTurn;
    Vector3 aiming;                   // the sights stand before the eye by themselves
    Vector3 standingTurn{-1, -4, 0};  // towards what the player looks at
};

Holding HoldingOf(std::string_view name);
std::shared_ptr<const FeelPreset> MakeFeelPreset();
// `sight` is the height of the sights above the grip, `kick` the strength of a shot.
void SetAnimationData(ItemAnimationData& data, const Holding& holding, float sight, float kick);

}  // namespace game::Ombrevo::Kestrune
