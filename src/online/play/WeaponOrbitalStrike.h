#pragma once

#include "online/play/CustomGun.h"

namespace game::TarnwickOnline {

class GrenadeOrbitalStrike;

// Throws a grenade that calls for a strike from above where it comes to rest.
class WeaponOrbitalStrike : public CustomGun {
public:
    void OnFireDown() override;
    void OnFireUp() override { pressed = false; }
    void TPFire(bl_NetworkGun& seen, const ValueTable& data) override;

    void OnDisable() override { pressed = false; }

private:
    static GrenadeOrbitalStrike& Throw(Vector3 from, Quaternion way, float spin);

    bool pressed = false;  // one a press
    double nextThrow = 0;  // game time
};

}  // namespace game::TarnwickOnline
