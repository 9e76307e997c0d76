#pragma once

#include "core/ActorTypes.h"

namespace game {

class MuzzleFlash;

// Implemented by weapons that freeze actors. They also have the splinters into which frozen actors break.
class IFreezedShards {
public:
    virtual ~IFreezedShards() = default;
    virtual MuzzleFlash* GetFreezedShards(FreezeType type) const = 0;
};

}  // namespace game
