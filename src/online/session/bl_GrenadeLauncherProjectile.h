#pragma once

#include "online/session/bl_Bullet.h"

namespace game::TarnwickOnline {

// The grenade of a launcher. It explodes where it strikes.
class bl_GrenadeLauncherProjectile : public bl_Bullet {
public:
    std::string explosion = "explosion";  // name of the explosion in the pool

protected:
    void OnHit(const RaycastHit& hit) override;
};

}  // namespace game::TarnwickOnline
