#pragma once

#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "core/DamageCause.h"
#include "core/GunId.h"
#include "core/TeamType.h"
#include "engine/base/Component.h"
#include "engine/base/Methods.h"
#include "engine/base/Ref.h"
#include "engine/base/Value.h"
#include "engine/math/Vector.h"
#include "engine/net/Target.h"

namespace game {

class Shockwave;
namespace TarnwickOnline {
struct DamageData;
}

// One blow, shot or blast that reaches one victim. Weapons and traps only describe it; the victim's TakeHit decides
// what follows.
//
//     victim.TakeHit({.amount = 30, .by = *this});
struct Hit {
    enum class Device { Striker, Victim, Host, This };

    float amount = 0;  // hit points; infinite: kills every actor at once, also an immortal one
    int gun = TarnwickOnline::GunId::None;
    Vector3 point = {};            // where it struck, in the world
    Vector3 origin = Vector3::Up;  // the place to which a hurt player's screen points in a room; up: the attacker's own
    Shockwave* blast = nullptr;    // the blast that this hit is part of, if any
    TarnwickOnline::DamageCause cause = TarnwickOnline::DamageCause::Bot;
    bool headShot = false;
    bool flinch = false;          // actors play their hit animation
    bool countsForPlayer = true;  // a kill counts for the player on this device, unless an actor struck
    bool scores = false;          // in a room a kill counts for `by`, if the victim is in another team
    std::string from = {};        // shown to a player who is hit as the cause, such as "Bullet"
    Ref<Component> by = {};       // the attacker, or null; decides about teams and credit for kills
    Ref<GameObject> with = {};    // object that touched the victim, such as a bullet; null: the attacker's own
    // In a room every device sees the hit, but only one may do the damage: the device that controls the attacker, the
    // one that controls the victim, or the host's. Without an attacker the host's does it. `This`: only this device
    // knows of the hit.
    Device countedBy = Device::Striker;

    GameObject* Sender() const;  // `with`, or else the object of `by`; may be null
    // Whether this device does the damage to this victim. Always true offline.
    bool CountsHere(const GameObject& victim) const;
    // Calls a method on all copies of the victim, if this device does the damage. If the victim is not shared with
    // other devices, it is called here in any case.
    template <ListedMethod M>
    void Tell(OwnerOf<M>& victim, M method, const Arguments<M>& args = {}, const Target& target = Target::All) const {
        Tell(victim, CallName(method), args, target);
    }
    // The victim calls this when the hit kills it, with its own team.
    void CreditKill(TeamType victims) const;
    // The same hit in the form that the health of players in rooms takes.
    TarnwickOnline::DamageData ForRoom() const;

private:
    void Tell(Component& victim, std::string_view method, const ValueList& args, const Target& target) const;
};

// Something that can be hit. Its TakeHit runs on every device of a room that sees the hit, and must use Hit::CountsHere
// or Hit::Tell, so that the damage is done only once. One object can carry several kinds, such as a car that is also
// fragile.
class Hittable {
public:
    enum class Kind { Actor, Player, Vehicle, Explosive, Fragile, Balloon, Ball };

    virtual ~Hittable() = default;
    virtual Kind HitKind() const = 0;
    virtual void TakeHit(const Hit& hit) = 0;
    // Whether a hit on this object, which is its own or one below it, counts as a hit on the whole. False for things
    // that it merely carries.
    virtual bool IsHitAt(const GameObject&) const { return true; }

    // Finds who is hit when this component, mostly a collider, is struck: the nearest Hittable of the kind, on its
    // object or above. Null if there is none.
    static Hittable* Above(const Component& struck, Kind kind);
    // The same for all kinds: the nearest Hittable of each.
    static std::vector<Hittable*> Above(const Component& struck);
    // Hits all of these. Answers whether there were any.
    static bool Strike(const Component& struck, const Hit& hit);
};

// An explosion. It hits each thing once, however many colliders the thing has, and pushes bodies away from its centre.
class Shockwave {
public:
    Vector3 center;
    float radius = 0;   // metres
    float force = 0;    // newton seconds
    float lift = 0.5f;  // see Body::AddExplosionForce
    Ref<Component> by;  // the thing that exploded

    void Strike(Hittable& thing, Hit hit);
    // Strikes all things of this kind within the radius, without damage.
    void Push(Hittable::Kind kind);
    void Throw(Body& body);

private:
    std::unordered_set<Ref<Hittable>> struck;
    std::unordered_set<Ref<Body>> thrown;
};

}  // namespace game
