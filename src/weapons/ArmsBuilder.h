#pragma once

#include "engine/anim/Animator.h"
#include "engine/anim/AnimatorController.h"
#include "weapons/WeaponBuilder.h"

// The first-person view of any player, offline or in a room: his arms, and what they hold.
namespace game {

struct Arms {
    Animator& animator;
    GameObject& held;     // weapons are its children
    GameObject& grenade;  // in the left hand, hidden
    GameObject& knife;    // the same
};

// Below `rig`, which hangs before the eyes. The body gets an IKAttachmentsManager, which lays the hands on a weapon.
// `sleeves` is a colour of the palette.
Arms BuildArms(GameObject& body, GameObject& rig, const char* sleeves = "blue");

// Gives an object the looks of a weapon, with grips for the hands and the way in which it moves in them. Answers what
// the arms do with it.
AnimatorControllerRef BuildHeldLooks(GameObject& object, const WeaponRow& row);

}  // namespace game
