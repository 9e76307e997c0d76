#pragma once

#include <map>

#include "engine/render/ParticleSystem.h"
#include "weapons/Weapon.h"

namespace game {

// Sprays water while the fire button is held. What that does, see Water.
class WaterGun : public Ombrevo::Kestrune::Weapon {
public:
    std::vector<Ref<ParticleSystem>> particleSystems;
    Ref<AudioSource> audioSource;

    void Fire(float = 1) override {}

    void Wake() override;
    void Update() override;

private:
    std::vector<float> particles;  // how much each of the systems emits
    bool oneTime = false;          // it has been turned off since the button was let go
};

}  // namespace game
