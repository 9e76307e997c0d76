#pragma once

#include "engine/base/Component.h"
#include "engine/base/Methods.h"
#include "engine/physics/Body.h"

namespace game::DraxumCOnline::Orvennic {

// Whose shots these are, and so whom they hurt: cars and craft each other, tanks other tanks, and guns on none of them
// only monsters.
struct Shooter {
    enum class Kind { None, Craft, Car, Tank };

    Kind kind = Kind::None;
    bool hasShells = false;  // a tank's; the cars of the same kind fire bullets
    Ref<Component> by;       // the attacker, see Hit::by: the vehicle, or the gun itself if it stands on the ground
    Ref<Body> body;          // shots pass through it

    Vector3 Velocity() const;  // of what the gun is mounted on, metres a second; also where another device moves it

    // Of a gun, by what it is mounted on.
    static Shooter Of(Component& gun);
};

// Whether this device works the gun: it controls the vehicle, or the gun if that stands by itself.
bool IsWorkedHere(const Component& gun);
// Whether the sender may work it: who controls it, or sits in its vehicle.
bool MayWork(const Component& gun, const CallInfo& info);

}  // namespace game::DraxumCOnline::Orvennic
