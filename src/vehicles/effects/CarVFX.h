#pragma once

#include "vehicles/effects/VehicleVFX.h"

namespace game::Trundor {

class Car;

// Exhaust, back-fires and boost of a car, and the smoke of its broken engine.
class CarVFX : public VehicleVFX {
public:
    std::vector<Ref<ParticleSystem>> ExhaustParticles, BackFireParticles, BoostParticles;
    // Shown at three quarters of the engine's health and less, at a half, and at a quarter in addition.
    Ref<ParticleSystem> EngineHealth75Particles, EngineHealth50Particles, EngineHealth25Particles;

    void Wake() override;
    void Update() override;

private:
    void OnBackFire();
    void OnChangeHealthEngine();
    void ShowEngineHealth(float part);

    Ref<game::Trundor::Car> Car;
};

}  // namespace game::Trundor
