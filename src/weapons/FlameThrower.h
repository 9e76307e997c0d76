#pragma once

#include "engine/render/ParticleSystem.h"
#include "weapons/Weapon.h"

namespace game {

// Throws flames while the fire button is held. What they do, see FlameCollision.
class FlameThrower : public Ombrevo::Kestrune::Weapon {
public:
    std::vector<Ref<ParticleSystem>> flameFx;
    Ref<AudioSource> audioSource;

    void Fire(float spreadMultiplier = 1) override;
    void Update() override;
};

}  // namespace game
