#pragma once

#include "engine/base/Component.h"
#include "engine/base/Methods.h"
#include "engine/physics/Body.h"

namespace game::DraxumCOnline::Orvennic {

// The shooter of some shots, who decides whom they harm: cars and craft harm each other, tanks harm other tanks, and
// guns that are mounted on none of these only harm monsters.
struct Shooter {
    enum class Kind { None, Craft, Car, Tank };

    Kind kind = Kind::None;
    // Fires a tank's shells; the car that only rooms have is also of Kind::Tank, but fires bullets.
    bool hasShells = false;
    Ref<Component> by;  // the attacker, see Hit::by: the vehicle, or the gun itself if it stands on the ground
    Ref<Body> body;     // the vehicle's body, which shots pass through

    // Velocity of what the gun is mounted on, metres a second; also right where another device moves it.
    Vector3 Velocity() const;

    // Returns the shooter that belongs to a gun, by what it is mounted on.
    static Shooter Of(Component& gun);
};

// Whether this device works the gun: it controls the vehicle, or the gun if that stands by itself.
bool IsWorkedHere(const Component& gun);
// Whether the sender may work the gun: he controls it, or sits in its vehicle.
bool MayWork(const Component& gun, const CallInfo& info);

}  // namespace game::DraxumCOnline::Orvennic
