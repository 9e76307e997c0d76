#include "vehicles/tornado/TornadoActivator.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/ParticleSystem.h"
#include "vehicles/tornado/TornadoVehicleLogic.h"

namespace game {

void TornadoActivator::FindParticles() {
    if (_particleSystems.empty())
        for (ParticleSystem* dust : GetComponentsInChildren<ParticleSystem>(true)) _particleSystems.emplace_back(dust);
}

void TornadoActivator::Start() {
    FindParticles();
    if (!_stopOnStart || Activated) return;
    if (_tornadoVehicleLogic) _tornadoVehicleLogic->Disable();
    for (const auto& dust : _particleSystems) dust->speed = 0;
}

void TornadoActivator::Activate() {
    if (_tornadoVehicleLogic) _tornadoVehicleLogic->Enable();
    Activated = true;
    _targetValue = 1;
    _speed = _speedUp;
}

void TornadoActivator::Deactivate() {
    Activated = false;
    _targetValue = 0;
    _speed = _speedDown;
    if (_tornadoVehicleLogic) _tornadoVehicleLogic->Disable();
}

void TornadoActivator::SetSounds(float volume) {
    for (const Ref<AudioSource>& sound : _audioSources) {
        if (!sound) continue;
        sound->volume = volume;
        if (sound->gameObject.ActiveSelf() == (volume > 0)) continue;
        sound->gameObject.SetActive(volume > 0);
        if (volume > 0) sound->Play();
    }
}

void TornadoActivator::Update() {
    const float step = _speed * Time().Delta();
    if (_value != _targetValue) {
        _value = Math::MoveTowards(_value, _targetValue, step);
        for (const auto& dust : _particleSystems) {
            if (!dust) continue;
            dust->speed = _value;
            if (_value == 0)
                dust->Stop(true);  // stopped dust would otherwise hang in the air
            else if (!dust->IsPlaying())
                dust->Play();
        }
        SetSounds(_value);
    }
    if (_soundValue != _soundTargetValue) {
        _soundValue = Math::MoveTowards(_soundValue, _soundTargetValue, step);
        SetSounds(_soundValue);
    }
}

void TornadoActivator::ActivateInstant() {
    FindParticles();
    Activated = true;
    if (_tornadoVehicleLogic) _tornadoVehicleLogic->Enable();
    _value = _targetValue = 1;
    _soundValue = _soundTargetValue = 0;
    _speed = _speedUp;
    SetSounds(1);
    for (const auto& dust : _particleSystems) {
        if (!dust) continue;
        dust->gameObject.SetActive(true);
        dust->speed = 1;
        dust->Play();
    }
}

void TornadoActivator::DeactivateInstant() {
    Activated = false;
    _value = _targetValue = 0;
    _speed = _speedDown;
    if (_tornadoVehicleLogic) _tornadoVehicleLogic->Disable();
    if (!_audioSources.empty() && _audioSources.front()) _soundValue = _audioSources.front()->volume;
    _soundTargetValue = 0;
    for (const auto& dust : _particleSystems)
        if (dust) dust->Stop();
}

}  // namespace game
