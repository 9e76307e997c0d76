#pragma once

#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "engine/Forward.h"
#include "engine/base/Methods.h"
#include "engine/base/Ref.h"
#include "engine/base/Value.h"
#include "engine/math/Vector.h"
#include "modes/arena/TeamsManager.h"
#include "online/session/DamageData.h"
#include "online/session/GunId.h"

namespace game {

class Shockwave;

// A blow, a shot or a blast, as it reaches one thing. Weapons and traps only say who, how much and where, and whose
// device counts it; what that does to a thing is the thing's own business.
//
//     victim.TakeHit({.amount = 30, .by = *this});
struct Hit {
    enum class Device { Striker, Victim, Host };

    float amount = 0;  // hit points; infinite: nothing is left of an actor
    int gun = TarnwickOnline::GunId::None;
    Vector3 point = {};               // where it struck
    Vector3 direction = Vector3::Up;  // from where a player of a room sees it come; up: he is not told
    Shockwave* blast = nullptr;       // that it is part of
    TarnwickOnline::DamageCause cause = TarnwickOnline::DamageCause::Bot;
    bool headShot = false;
    bool flinch = false;          // an actor shows it
    bool countsForPlayer = true;  // the own player has the credit
    bool scores = false;          // in a room `by` has the credit for killing one of another team
    std::string from = {};        // how the victim reads of it, such as "Bullet"
    Ref<Component> by = {};       // who struck: his team and his credit; none: nobody
    Ref<GameObject> with = {};    // what reached the victim, such as the bullet; none: `by` himself
    // In a room every device has a copy of each shot, each blast and each victim, but the damage is done once: by the
    // device that controls the striker or the victim, or by the host's. For whom nobody controls the host's counts.
    Device countedBy = Device::Striker;

    GameObject* Sender() const;  // what the victim saw strike; null when nobody says
    // Whether it is this device that tells the others what the hit did to this victim; offline it always is.
    bool CountsHere(const GameObject& victim) const;
    // Calls a method on all copies of the victim, if this device counts the hit. What only this device has a copy of is
    // struck here in any case.
    template <ListedMethod M> void Tell(OwnerOf<M>& victim, M method, const Arguments<M>& args = {}) const {
        Tell(victim, CallName(method), args);
    }
    // For a victim that falls to it.
    void CreditKill(TeamsManager::TeamType victims) const;
    // As the health of a player in a room takes it.
    TarnwickOnline::DamageData ForRoom() const;

private:
    void Tell(Component& victim, std::string_view method, const ValueList& args) const;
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

// A blast, and its push away from the centre, which is weaker farther off. Nothing feels the same one twice.
class Shockwave {
public:
    Vector3 center;
    float radius = 0;   // metres
    float force = 0;    // newton seconds
    float lift = 0.5f;  // see Body::AddExplosionForce
    Ref<Component> by;  // what blew up

    void Strike(Hittable& thing, Hit hit);
    // All of this kind within its radius, without damage.
    void Push(Hittable::Kind kind);
    void Throw(Body& body);

private:
    std::unordered_set<Ref<Hittable>> struck;
    std::unordered_set<Ref<Body>> thrown;
};

}  // namespace game
