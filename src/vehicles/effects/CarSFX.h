#pragma once

#include "vehicles/effects/VehicleSFX.h"

namespace game::Trundor {

class Car;

// The engine, the turbo and the boost of a car, and its back-fires.
class CarSFX : public VehicleSFX {
public:
    Ref<AudioSource> EngineSource;
    float MinEnginePitch = 0.5f, MaxEnginePitch = 1.5f;  // pitch when idling and at the highest speed of the engine
    Ref<AudioSource> TurboSource;
    AudioClipRef TurboBlowOffClip;
    float MaxBlowOffVolume = 0.5f;
    float MinTimeBetweenBlowOffSounds = 1;  // real seconds
    float MaxTurboVolume = 0.5f;
    float MinTurboPith = 0.5f, MaxTurboPith = 1.5f;
    Ref<AudioSource> BoostSource;
    std::vector<AudioClipRef> BackFireClips;
    Ref<AudioSource> OtherEffectsSource;

    void Start() override;
    void Update() override;

private:
    void OnBackFire();
    void UpdateTurbo();
    void UpdateBoost();

    Ref<game::Trundor::Car> Car;
    double LastBlowOffTime = -1e9;
};

}  // namespace game::Trundor
