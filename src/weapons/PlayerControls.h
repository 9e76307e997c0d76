#pragma once

#include "engine/math/Vector.h"
#include "weapons/FireButtonPressedState.h"

namespace game {

// The actions of the player on this device with sticks, buttons and keys, as they are passed to the player's body. Each
// kind of body decides what it can do at the moment, and ignores the rest.
//
// In a room the avatar reads the sticks, and its gun the fire button, by themselves every frame: nobody has to pass
// these on.
class PlayerControls {
public:
    virtual ~PlayerControls() = default;

    virtual void OnLook(Vector2 /*drag*/) {}           // canvas units, to the right and up; zero when the drag ends
    virtual void OnMove(Vector2 /*way*/) {}            // every frame: to the right and forward, of length 1 for a walk
    virtual void OnTryFire(FireButtonPressedState) {}  // in every physics step while the button is held
    virtual void OnTryJump() = 0;
    virtual void OnTryJeckPack(float boost) = 0;  // every frame of thrust; metres a second upwards
    virtual void PlayReloadAnimation() {}         // reloads the weapon in hand
    virtual void SetAmmunitionFull() {}           // fills the magazine and the reserve of the weapon in hand
    // Whether the player's hands are free to take another weapon, get into a vehicle or man a gun.
    virtual bool CanChangeWeapon() const = 0;
};

}  // namespace game
