#pragma once

#include <vector>

#include "engine/render/ParticleSystem.h"

namespace game {

class FlameCollision;

// The flames of a flame thrower and their sound. FlameCollision does the damage.
struct FlameJet {
    std::vector<Ref<ParticleSystem>> flameFx;
    Ref<AudioSource> audioSource;
    Ref<FlameCollision> touch;

    // Builds the flames at the gun's muzzle. `patch` is the template of the burning patches that they leave.
    static FlameJet Build(GameObject& gun, const char* patch);

    void Burst() const;
    void FadeSound(bool on) const;  // call every frame
};

}  // namespace game
