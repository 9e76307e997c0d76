#pragma once

#include "core/Hit.h"
#include "core/IActorTarget.h"
#include "core/TeamType.h"

namespace game {

// The body of any player, the own one or another's in a room, as monsters, police, traps and shots meet it. A respawn
// in a room makes a new one.
class PlayerBody : public IActorTarget, public Hittable {
public:
    Kind HitKind() const final { return Kind::Player; }
    bool IsHitAt(const GameObject& part) const override;  // not by what he holds

    virtual int ViewId() const = 0;  // 0 offline
    virtual TeamType TeamOfPlayer() const = 0;
    virtual bool IsAlive() const = 0;
    virtual bool IsAway() const = 0;  // he watches an ad or films, and is left alone
    virtual bool IsInsideShield() const { return false; }

    // Whom a collider belongs to; null for nobody.
    static PlayerBody* Above(const Component& touched);
    // What is struck of him there: his body, or the weapon that he mans, which has hit points of its own.
    static Transform* StruckAt(const Component& touched);
};

}  // namespace game
