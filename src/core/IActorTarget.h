#pragma once

#include "engine/Forward.h"

namespace game {

// Something that actors hunt or follow: another actor, the player, a player's avatar.
class IActorTarget {
public:
    virtual ~IActorTarget() = default;
    virtual Transform& TargetTransform() = 0;
    virtual float Size() const = 0;  // metres across
};

}  // namespace game
