#pragma once

#include "engine/anim/AnimatorController.h"

namespace game::Ombrevo::Kestrune {

// How the first-person arms hold and use a weapon.
struct ArmsStyle {
    enum class Hold { TwoHands, Pistol, Melee, Empty, Claws };

    Hold hold = Hold::TwoHands;
    float kick = 1;             // strength of the recoil
    bool ejects = true;         // throws out a casing with every shot
    bool boltAction = false;    // the casing comes out when the bolt is worked
    bool cycledReload = false;  // is loaded round by round
};

// Makes the states of the arms for a weapon of this style. Their clips call the character's animation events.
//
// The arms' object must have the children "Inventory" (the held things) and "Body" (the arms themselves).
AnimatorControllerRef MakeArmsController(const ArmsStyle& style);

// Returns the states of a weapon's moving parts: its children "Slide", "Bolt" and "Magazine".
AnimatorControllerRef MakeWeaponController();

}  // namespace game::Ombrevo::Kestrune
