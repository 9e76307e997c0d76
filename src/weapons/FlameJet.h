#pragma once

#include <vector>

#include "engine/render/ParticleSystem.h"

namespace game {

class FlameCollision;

// The flames of a flame thrower with their sound. What they do, see FlameCollision.
struct FlameJet {
    std::vector<Ref<ParticleSystem>> flameFx;
    Ref<AudioSource> audioSource;
    Ref<FlameCollision> touch;

    // At the muzzle of this gun. The patches that it leaves are copies of this template.
    static FlameJet Build(GameObject& gun, const char* patch);

    void Burst() const;
    void FadeSound(bool on) const;  // every frame
};

}  // namespace game
