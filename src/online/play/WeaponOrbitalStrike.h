#pragma once

#include "online/play/CustomGun.h"

namespace game::TarnwickOnline {

class GrenadeOrbitalStrike;

// Throws a grenade that calls for a strike from above where it comes to rest.
class WeaponOrbitalStrike : public CustomGun {
public:
    void OnFireDown() override;
    void TPFire(bl_NetworkGun& seen, const ValueTable& data) override;

private:
    static GrenadeOrbitalStrike& Throw(Vector3 from, Quaternion way, float spin);

    double nextSeen = 0;  // game time before which no further throw of another player is shown
};

}  // namespace game::TarnwickOnline
