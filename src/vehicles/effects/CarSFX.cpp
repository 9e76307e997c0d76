#include "vehicles/effects/CarSFX.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/RandomSource.h"
#include "engine/math/MathHelpers.h"
#include "vehicles/kit/Car.h"

namespace game::Trundor {

void CarSFX::Start() {
    VehicleSFX::Start();
    Car = Ref<Trundor::Car>(dynamic_cast<Trundor::Car*>(Vehicle.Get()));
    if (!Car) {
        Log::Error("[" + Name() + "] CarSFX without CarController in parent");
        SetEnabled(false);
        return;
    }
    if (BoostSource && !Car->Engine.EnableBoost) BoostSource->Stop();
    if (TurboSource && !Car->Engine.EnableTurbo) TurboSource->Stop();
    Car->BackFireAction.Add(*this, &CarSFX::OnBackFire);
}

void CarSFX::Update() {
    VehicleSFX::Update();
    if (!Car) return;
    if (TurboSource && Car->Engine.EnableTurbo) UpdateTurbo();
    if (BoostSource && Car->Engine.EnableBoost && BoostSource->IsPlaying() != Car->InBoost)
        Car->InBoost ? BoostSource->Play() : BoostSource->Stop();
    if (EngineSource) {
        // The engine runs while somebody can use the controls, or the car drives by itself.
        const bool runs = PlayerIn || (Car->CarControl && !Car->BlockControl) || Car->CurrentAcceleration > 0;
        if (runs != EngineSource->IsPlaying()) runs ? EngineSource->Play() : EngineSource->Stop();
        EngineSource->pitch =
            Math::Lerp(MinEnginePitch, MaxEnginePitch, Math::InverseLerp(Car->MinRPM(), Car->MaxRPM(), Car->EngineRPM));
    }
}

void CarSFX::UpdateTurbo() {
    const float pressure = Math::Clamp01(Car->CurrentTurbo);
    if (const bool whistles = pressure > 0.02f; whistles != TurboSource->IsPlaying())
        whistles ? TurboSource->Play() : TurboSource->Stop();
    TurboSource->volume = pressure * MaxTurboVolume;
    TurboSource->pitch = Math::Lerp(MinTurboPith, MaxTurboPith, pressure);
    const bool letsGo = Car->CurrentAcceleration < 0.2f || Car->InChangeGear();
    if (Car->CurrentTurbo <= 0.2f || !letsGo || Time().RealNow() - LastBlowOffTime <= MinTimeBetweenBlowOffSounds)
        return;
    LastBlowOffTime = Time().RealNow();
    if (OtherEffectsSource && TurboBlowOffClip)
        OtherEffectsSource->PlayOneShot(TurboBlowOffClip, MaxBlowOffVolume * Car->CurrentTurbo);
}

void CarSFX::OnBackFire() {
    if (OtherEffectsSource && !BackFireClips.empty()) OtherEffectsSource->PlayOneShot(Random().Pick(BackFireClips));
}

}  // namespace game::Trundor
