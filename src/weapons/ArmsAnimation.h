#pragma once

#include "engine/anim/AnimatorController.h"

namespace game::Ombrevo::Kestrune {

// What the first-person arms do with a weapon.
struct ArmsStyle {
    enum class Hold { TwoHands, Pistol, Melee, Empty, Claws };

    Hold hold = Hold::TwoHands;
    float kick = 1;             // of a shot
    bool ejects = true;         // every shot throws out a casing
    bool boltAction = false;    // … when the bolt is worked
    bool cycledReload = false;  // round by round
};

// The states of the arms while they hold such a weapon. Their clips call the character's animation events.
//
// The arms' object has the children "Inventory" (what the hands hold) and "Body" (the arms themselves).
AnimatorControllerRef MakeArmsController(const ArmsStyle& style);

// The states of the weapon itself: its moving parts are the children "Slide", "Bolt" and "Magazine".
AnimatorControllerRef MakeWeaponController();

}  // namespace game::Ombrevo::Kestrune
