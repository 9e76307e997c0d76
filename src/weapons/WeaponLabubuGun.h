#pragma once

#include "engine/base/Task.h"
#include "engine/render/ParticleSystem.h"
#include "weapons/Weapon.h"

namespace game {

class BouncyTiltTrigger;

// Turns the actor that it hits into a tumbling figure.
class WeaponLabubuGun : public Ombrevo::Kestrune::Weapon {
public:
    uint32_t layerMask = 0;
    Ref<BouncyTiltTrigger> tiltTrigger;  // makes the gun itself wobble
    Ref<ParticleSystem> muzzleFlashFx;

    void Fire(float spreadMultiplier = 1) override;

private:
    Task<> SpawnLabubuAsync(Vector3 position, Quaternion rotation) const;
    bool SeesTarget() const;
};

}  // namespace game
