#pragma once

#include "online/play/CustomGun.h"
#include "weapons/FlameJet.h"

namespace game::TarnwickOnline {

// The flame thrower of a player in a room. Whatever its flames reach burns on all devices.
class FlameThrower : public CustomGun {
public:
    FlameJet jet;
    float directDamage = 1;
    float directRange = 7, directRadius = 1.1f;  // metres
    float directHitInterval = 0.2f;              // seconds

    void OnFireDown() override;
    void OnFireUp() override;

    void Update() override { jet.FadeSound(burns); }

private:
    void HitDirectly();

    bool burns = false;
    double nextBurst = 0, _nextDirectHitTime = 0;  // game time
};

}  // namespace game::TarnwickOnline
