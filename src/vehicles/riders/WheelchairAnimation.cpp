#include "vehicles/riders/WheelchairAnimation.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Body.h"
#include "vehicles/CarController.h"

namespace game {

void WheelchairAnimation::Wake() {
    car = Ref<Trundor::CarController>(GetComponent<Trundor::CarController>());
    body = Ref<Body>(GetComponent<Body>());
}

float WheelchairAnimation::GetAnimSpeed(float speed) const {
    return Math::LerpUnclamped(_minAnimSpeed, _maxAnimSpeed, (speed - _minSpeed) / (_maxSpeed - _minSpeed));
}

float WheelchairAnimation::GetSoundVolume(float speed) const {
    return Math::LerpUnclamped(_minSoundVolume, _maxSoundVolume, (speed - _minSpeed) / (_maxSpeed - _minSpeed));
}

void WheelchairAnimation::Update() {
    if (!car) return;
    if (!car->playerIn) {
        SetMoving(false);
        SetWind(0);
        return;
    }
    SetMoving(car->CurrentAcceleration >= 1);
    if (!body) return SetWind(0.5f);
    float speed = std::abs(car->SeenSpeed(body->Velocity().Length()));
    if (_moveAnimation) {
        speed = std::clamp(speed, _minSpeed, _maxSpeed);
        if (_animator) _animator->speed = GetAnimSpeed(speed);
    }
    SetWind(GetSoundVolume(speed));
}

void WheelchairAnimation::SetMoving(bool on) {
    if (on == std::exchange(_moveAnimation, on) || !_animator) return;
    _animator->SetBool("Move", on);
    if (!on) _animator->speed = 1;
}

void WheelchairAnimation::SetWind(float volume) {
    if (!_windSound) return;
    _windSound->volume = std::min(volume, 1.0f);
    if (volume > 0 && !_windSound->IsPlaying()) _windSound->Play();
    if (volume <= 0 && _windSound->IsPlaying()) _windSound->Stop();
}

}  // namespace game
