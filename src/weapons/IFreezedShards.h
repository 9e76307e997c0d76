#pragma once

#include "core/ActorTypes.h"

namespace game {

class MuzzleFlash;

// The weapon that freezes actors also has the splinters into which they break.
class IFreezedShards {
public:
    virtual ~IFreezedShards() = default;
    virtual MuzzleFlash* GetFreezedShards(FreezeType type) const = 0;
};

}  // namespace game
