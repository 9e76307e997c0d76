#include "world/ObjectShaker.h"

#include "engine/base/Clock.h"
#include "engine/base/RandomSource.h"
#include "engine/math/MathHelpers.h"

namespace game {

void ObjectShaker::Wake() {
    _startRotation = transform.LocalRotation();
    _startScale = transform.LocalScale();
}

void ObjectShaker::StartShake() {
    if (_isShaking) return;
    _isShaking = true;
    _shakeTimer = _fadeTimer = 0;
}

void ObjectShaker::StopShake() {
    _isShaking = false;
    transform.SetLocalRotation(_startRotation);
    transform.SetLocalScale(_startScale);
}

void ObjectShaker::Update() {
    if (std::exchange(_startShake, false)) StartShake();
    if (!_isShaking) return;
    if (_shakeTimer < _duration) {
        _shakeTimer += Time().Delta();
        return Apply(1);
    }
    _fadeTimer += Time().Delta();
    const float faded = _fadeOutTime > 0 ? Math::Clamp01(_fadeTimer / _fadeOutTime) : 1;
    faded < 1 ? Apply(1 - faded) : StopShake();
}

void ObjectShaker::Apply(float intensity) {
    const auto draw = [&](float strength) { return strength * intensity * Random().Range(-1.0f, 1.0f); };
    const Vector3 turn{draw(_rotationStrength), draw(_rotationStrength), draw(_rotationStrength)};
    transform.SetLocalRotation(_startRotation * Quaternion::Euler(turn));
    transform.SetLocalScale(_startScale * (1 + draw(_scaleStrength)));
}

}  // namespace game
