#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vector.h"

namespace game::Logic::StealMode {

class Brainrot;
struct StealMode_PlayerInfo;

// A target of a bot: a rival to be hit, or a figure to be bought.
class IBotTarget {
public:
    virtual ~IBotTarget() = default;
    virtual engine::Transform& TargetTransform() = 0;
    virtual float Size() const = 0;  // metres across
    virtual bool IsStunned() const = 0;
    virtual void OnHit(Vector3 direction) = 0;
};

// A player or bot who can carry a figure.
class IBrainrotHolder {
public:
    virtual ~IBrainrotHolder() = default;
    virtual Brainrot* HeldBrainrot() const = 0;
    bool IsHoldingBrainrot() const { return HeldBrainrot() != nullptr; }
    bool IsStealing() const;  // the figure in his hands belongs to somebody else
    virtual void GrabBrainrot(Brainrot& figure) = 0;
    virtual void ReleaseBrainrotToLastSpot() = 0;  // puts the figure back to the spot from which it was taken
    // Puts the figure into the participant's own base, or back to its last spot if the base is full.
    virtual void ReleaseBrainrotToNewSpot() = 0;
    virtual void ClearHeldBrainrot() = 0;
};

// The player or a bot, with a base and money.
class IStealModePlayer {
public:
    virtual ~IStealModePlayer() = default;
    virtual StealMode_PlayerInfo* PlayerInfo() const = 0;  // null until the participant has a base
};

}  // namespace game::Logic::StealMode
