#pragma once

#include "engine/base/Component.h"
#include "online/session/BulletData.h"

namespace game::TarnwickOnline {

// Something that a gun shoots.
class bl_ProjectileBase : public Component {
public:
    virtual void InitProjectile(const BulletData& data) = 0;  // sends the projectile on its way
};

}  // namespace game::TarnwickOnline
