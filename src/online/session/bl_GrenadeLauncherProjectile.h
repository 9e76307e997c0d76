#pragma once

#include "online/session/bl_Bullet.h"

namespace game::TarnwickOnline {

// What a launcher shoots. It goes off where it strikes.
class bl_GrenadeLauncherProjectile : public bl_Bullet {
public:
    std::string explosion = "explosion";  // its name in the pool

protected:
    void OnHit(const RaycastHit& hit) override;
};

}  // namespace game::TarnwickOnline
