#pragma once

#include "engine/base/Component.h"
#include "online/session/BulletData.h"

namespace game::TarnwickOnline {

struct ZarvekPlayer;

// Something that goes off when it appears.
class bl_ExplosionBase : public Component {
public:
    virtual void InitExplosion(const BulletData& bulletData, const ZarvekPlayer* fromPlayer) = 0;  // whose it is
    virtual void SetRadius(float radius) = 0;                                                      // metres
};

}  // namespace game::TarnwickOnline
