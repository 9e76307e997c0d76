#pragma once

#include "engine/anim/AnimatorController.h"

namespace game::TarnwickOnline {

// How the body moves in which others see a player of a room:
//
// - the legs, by "Vertical" and "Horizontal" (metres a second ahead and to the right), "Pace" (rounds a second) and
//   "isGround" and "Jetpack" (it carries him): states "Move", "Jump", "Fall", "Hover", "Land", "Slide" and
//   "gliding-1";
// - the arms, by "GunType" (-1: empty hands) and "UpperState": states "EmptyUpper", "Holding", "Equip" and one for each
//   way to fire;
// - "Right Hit" and "Left Hit", over both.
AnimatorControllerRef AvatarAnimator();
float PaceOf(float speed);
float KickOf(const Animator& animator);  // degrees by which a shot throws up his weapon at the moment

}  // namespace game::TarnwickOnline
