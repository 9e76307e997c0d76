#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vector.h"

namespace game::Logic::StealMode {

class Brainrot;
struct StealMode_PlayerInfo;

// What a bot follows: a rival to be struck, or a figure to be bought.
class IBotTarget {
public:
    virtual ~IBotTarget() = default;
    virtual engine::Transform& TargetTransform() = 0;
    virtual float Size() const = 0;  // metres across
    virtual bool IsStunned() const = 0;
    virtual void OnHit(Vector3 direction) = 0;
};

// Somebody who can carry a figure away.
class IBrainrotHolder {
public:
    virtual ~IBrainrotHolder() = default;
    virtual Brainrot* HeldBrainrot() const = 0;
    bool IsHoldingBrainrot() const { return HeldBrainrot() != nullptr; }
    bool IsStealing() const;  // what he holds is somebody else's
    virtual void GrabBrainrot(Brainrot& figure) = 0;
    virtual void ReleaseBrainrotToLastSpot() = 0;  // where it was taken from
    virtual void ReleaseBrainrotToNewSpot() = 0;   // into his own base; with no room there to the last spot
    virtual void ClearHeldBrainrot() = 0;
};

// Somebody with a base and money: the player or a bot.
class IStealModePlayer {
public:
    virtual ~IStealModePlayer() = default;
    virtual StealMode_PlayerInfo* PlayerInfo() const = 0;  // null until he takes part
};

}  // namespace game::Logic::StealMode
