#pragma once

#include "engine/anim/AnimatorController.h"

namespace game::TarnwickOnline {

// Animates the body that others see of a player in a room:
//
// - the legs, by "Vertical" and "Horizontal" (metres a second ahead and to the right), "Pace" (rounds a second) and
//   "isGround" and "Jetpack" (it carries him): states "Move", "Jump", "Fall", "Hover", "Land", "Slide" and
//   "gliding-1";
// - the arms, by "GunType" (-1: empty hands) and "UpperState": states "EmptyUpper", "Holding", "Equip" and one for each
//   way to fire;
// - "Right Hit" and "Left Hit", over both.
AnimatorControllerRef AvatarAnimator();
float PaceOf(float speed);
float KickOf(const Animator& animator);  // degrees by which the last shot still lifts the weapon

}  // namespace game::TarnwickOnline
