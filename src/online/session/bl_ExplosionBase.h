#pragma once

#include "engine/base/Component.h"
#include "online/session/BulletData.h"

namespace game::TarnwickOnline {

struct ZarvekPlayer;

// An explosion. It goes off when it appears.
class bl_ExplosionBase : public Component {
public:
    // `fromPlayer` is the player who caused it.
    virtual void InitExplosion(const BulletData& bulletData, const ZarvekPlayer* fromPlayer) = 0;
    virtual void SetRadius(float radius) = 0;  // metres
};

}  // namespace game::TarnwickOnline
