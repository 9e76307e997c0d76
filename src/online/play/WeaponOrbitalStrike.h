#pragma once

#include "online/play/CustomGun.h"

namespace game::TarnwickOnline {

// Throws a grenade that calls for a strike from above where it comes to rest.
class WeaponOrbitalStrike : public CustomGun {
public:
    void OnFireDown() override;
    void OnFireUp() override { pressed = false; }

    void OnDisable() override { pressed = false; }

private:
    bool pressed = false;  // one a press
    double nextThrow = 0;  // game time
};

}  // namespace game::TarnwickOnline
