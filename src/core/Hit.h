#pragma once

#include <string>

#include "engine/base/Ref.h"
#include "engine/math/Vector.h"
#include "online/session/DamageData.h"

namespace game {

// A blow, a shot or a blast, as it reaches one thing. Weapons and traps only say who, how much, where and with what
// push; what that does to a thing is the thing's own business.
struct Hit {
    float amount = 0;   // hit points
    int gun = -2;       // the number of the player's gun; -2: none of the players' guns
    Vector3 point;      // where it struck
    Vector3 direction;  // in which it flew
    Vector3 push;       // impulse, newton seconds
    TarnwickOnline::DamageCause cause = TarnwickOnline::DamageCause::Bot;
    bool headShot = false;
    bool countsForPlayer = true;  // the own player has the credit
    std::string from;             // how the victim reads of it, such as "Bullet"
    Ref<Component> by;            // who or what struck: its team, its credit, its view
};

// Something that can be struck. One object can be of several kinds at once, such as a car that is also fragile.
class Hittable {
public:
    enum class Kind { Actor, Player, Vehicle, Explosive, Fragile, Balloon, Ball };

    virtual ~Hittable() = default;
    virtual Kind HitKind() const = 0;
    virtual void TakeHit(const Hit& hit) = 0;

    // The nearest one of this kind: on the struck object itself, else above it. Null for none.
    static Hittable* Above(const Component& struck, Kind kind);
};

}  // namespace game
