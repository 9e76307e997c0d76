#pragma once

#include <vector>

#include "engine/render/ParticleSystem.h"

namespace game {

// The stream of a water gun with its sound. What the water does, see Water.
struct WaterJet {
    std::vector<Ref<ParticleSystem>> particleSystems;
    std::vector<float> particles;  // how much each of them emits while it is on
    Ref<AudioSource> audioSource;

    // At the muzzle of this gun, and turned off.
    static WaterJet Build(GameObject& gun);

    void Turn(bool on);
    void FadeSound(bool on);  // every frame
};

}  // namespace game
