#pragma once

#include "core/Hit.h"
#include "core/IActorTarget.h"
#include "core/TeamType.h"

namespace game {

class PlayerShield;

// The body of any player, on this device or another, as monsters, police, traps and shots meet it. A respawn in a room
// makes a new one.
class PlayerBody : public IActorTarget, public Hittable {
public:
    Kind HitKind() const final { return Kind::Player; }
    bool IsHitAt(const GameObject& part) const override;  // false for the things that the player holds

    virtual int ViewId() const = 0;  // 0 offline
    virtual TeamType TeamOfPlayer() const = 0;
    virtual bool IsAlive() const = 0;
    virtual bool IsAway() const = 0;  // watches an ad or uses the free camera, and must not be attacked
    virtual const PlayerShield* Shield() const { return nullptr; }  // the shield that the player stands in, or null
    bool IsInsideShield() const { return Shield(); }

    // Returns the player to whose body the collider belongs, or null.
    static PlayerBody* Above(const Component& touched);
    // Returns what a hit on this part strikes: the player's body, or the weapon that the player mans, which has hit
    // points of its own. Null if neither.
    static Transform* StruckAt(const Component& touched);
};

}  // namespace game
