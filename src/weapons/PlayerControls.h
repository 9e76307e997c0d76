#pragma once

#include "engine/math/Vector.h"
#include "weapons/FireButtonPressedState.h"

namespace game {

// What the player on this device does with sticks, buttons and keys, as his body is told it. Each kind of body decides
// for itself what it can do now and does nothing else.
//
// In a room his avatar reads the sticks and his gun the fire button by themselves, every frame: they need not be told.
class PlayerControls {
public:
    virtual ~PlayerControls() = default;

    virtual void OnLook(Vector2 /*drag*/) {}           // canvas units, to the right and up; zero when the drag ends
    virtual void OnMove(Vector2 /*way*/) {}            // every frame: to the right and forward, of length 1 for a walk
    virtual void OnTryFire(FireButtonPressedState) {}  // while it is held, in every physics step
    virtual void OnTryJump() = 0;
    virtual void OnTryJeckPack(float boost) = 0;  // every frame of thrust; metres a second upwards
    virtual void PlayReloadAnimation() {}         // loads what he holds
    virtual void SetAmmunitionFull() {}           // of what he holds, with all its reserve
    // His hands are free: he may take another weapon, get into a vehicle, man a gun.
    virtual bool CanChangeWeapon() const = 0;
};

}  // namespace game
