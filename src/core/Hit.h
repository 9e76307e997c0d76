#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/math/Vector.h"
#include "online/session/DamageData.h"

namespace game {

// What a blast does to all that it reaches: it pushes away from its centre, the less the farther off.
struct Shockwave {
    Vector3 center;
    float radius = 0;  // metres
    float force = 0;
    float lift = 0.5f;  // see Body::AddExplosionForce
};

// A blow, a shot or a blast, as it reaches one thing. Weapons and traps only say who, how much, where and with what
// push; what that does to a thing is the thing's own business.
struct Hit {
    float amount = 0;                 // hit points
    int gun = -2;                     // the number of the player's gun; -2: none of the players' guns
    Vector3 point;                    // where it struck
    Vector3 direction = Vector3::Up;  // from where a player of a room sees it come; up: he is not told
    Vector3 push;                     // impulse, newton seconds
    std::optional<Shockwave> blast;   // of a blast
    TarnwickOnline::DamageCause cause = TarnwickOnline::DamageCause::Bot;
    bool headShot = false;
    bool countsForPlayer = true;  // the own player has the credit
    std::string from;             // how the victim reads of it, such as "Bullet"
    Ref<Component> by;            // who struck: his team, his credit, and the device that decides
    Ref<GameObject> with;         // what reached the victim, such as the bullet; none: `by` himself

    GameObject* Sender() const;  // what the victim saw strike; null when nobody says
    // In a room every device has a copy of each shot and each blast. What only one may tell the others, the device that
    // runs `by` tells them; offline this one does.
    bool IsDecidedHere() const;
    // As the health of a player in a room takes it.
    TarnwickOnline::DamageData ForRoom() const;
};

// Something that can be struck. It does itself what follows in a room, so that a hit that all devices see does its
// damage once. One object can be of several kinds at once, such as a car that is also fragile.
class Hittable {
public:
    enum class Kind { Actor, Player, Vehicle, Explosive, Fragile, Balloon, Ball };

    virtual ~Hittable() = default;
    virtual Kind HitKind() const = 0;
    virtual void TakeHit(const Hit& hit) = 0;
    // Whether it is struck where this object, its own or one below it, is struck. Not so for what it merely carries.
    virtual bool IsHitAt(const GameObject&) const { return true; }

    // The nearest one of this kind: on the struck object itself, else above it. Null for none.
    static Hittable* Above(const Component& struck, Kind kind);
    // The nearest one of each kind.
    static std::vector<Hittable*> Above(const Component& struck);
    // Hits them all. Answers whether there was any.
    static bool Strike(const Component& struck, const Hit& hit);
};

}  // namespace game
