#include "vehicles/effects/CarVFX.h"

#include "engine/render/ParticleSystem.h"
#include "vehicles/damage/DamageableObject.h"
#include "vehicles/kit/Car.h"

namespace game::Trundor {

void CarVFX::Wake() {
    VehicleVFX::Wake();
    Car = Ref<Trundor::Car>(dynamic_cast<Trundor::Car*>(Vehicle.Get()));
    if (!Car) {
        SetEnabled(false);
        return;
    }
    ShowEngineHealth(1);
    if (Car->EngineDamageableObject)
        Car->EngineDamageableObject->OnChangeHealthAction.Add(*this, &CarVFX::OnChangeHealthEngine);
    Car->BackFireAction.Add(*this, &CarVFX::OnBackFire);
}

static void Emit(const std::vector<Ref<ParticleSystem>>& systems, int puffs) {
    for (const Ref<ParticleSystem>& system : systems)
        if (system) system->Emit(puffs);
}

void CarVFX::Update() {
    VehicleVFX::Update();
    if (!Car) return;
    if (Car->EngineLoad >= 0.1f) Emit(ExhaustParticles, puffs);
    if (Car->InBoost && Car->CurrentAcceleration > 0) Emit(BoostParticles, puffs);
}

void CarVFX::OnBackFire() { Emit(BackFireParticles, 1); }
void CarVFX::OnChangeHealthEngine() { ShowEngineHealth(Car->EngineHealth()); }

void CarVFX::ShowEngineHealth(float part) {
    const auto show = [](const Ref<ParticleSystem>& smoke, bool on) {
        if (smoke) smoke->gameObject.SetActive(on);
    };
    show(EngineHealth75Particles, part > 0.5f && part <= 0.75f);
    show(EngineHealth50Particles, part <= 0.5f);
    show(EngineHealth25Particles, part <= 0.25f);
}

}  // namespace game::Trundor
