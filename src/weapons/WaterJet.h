#pragma once

#include <vector>

#include "engine/render/ParticleSystem.h"

namespace game {

// The stream of a water gun and its sound. The class Water puts out fires and leaves puddles.
struct WaterJet {
    std::vector<Ref<ParticleSystem>> particleSystems;
    std::vector<float> particles;  // the rate of each particle system while the water is on
    Ref<AudioSource> audioSource;

    // Builds the stream at the gun's muzzle. It is off at first.
    static WaterJet Build(GameObject& gun);

    void Turn(bool on);
    void FadeSound(bool on);  // call every frame
};

}  // namespace game
