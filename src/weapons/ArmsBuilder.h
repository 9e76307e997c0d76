#pragma once

#include "engine/anim/Animator.h"
#include "engine/anim/AnimatorController.h"
#include "weapons/WeaponBuilder.h"

// Builds the first-person view of a player, offline or in a room: his arms and what they hold.
namespace game {

struct Arms {
    Animator& animator;
    GameObject& held;     // weapons are its children
    GameObject& grenade;  // in the left hand, hidden at first
    GameObject& knife;    // in the left hand, hidden at first
};

// Builds the arms below `rig`, which must be in front of the eyes. `body` gets an IKAttachmentsManager, which puts the
// hands onto the grips of a weapon. `sleeves` is a colour of the palette.
Arms BuildArms(GameObject& body, GameObject& rig, const char* sleeves = "blue");

// Gives an object the looks of a weapon, with grips for the hands and data about its movements. Returns the animator
// controller for the arms that hold it.
AnimatorControllerRef BuildHeldLooks(GameObject& object, const WeaponRow& row);

}  // namespace game
