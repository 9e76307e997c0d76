#pragma once

#include "engine/base/Component.h"

namespace game {

// Makes its object wobble for a while, and then rest as it was before.
class ObjectShaker : public Component {
public:
    float _rotationStrength = 5;                // degrees
    float _scaleStrength = 0.05f;               // part of its size
    float _duration = 1, _fadeOutTime = 0.75f;  // seconds of full strength, then seconds in which it fades
    bool _startShake = false;

    void StartShake();  // does nothing while the object is shaking
    void StopShake();

    void Wake() override;
    void Update() override;

private:
    void Apply(float intensity);

    bool _isShaking = false;
    float _shakeTimer = 0, _fadeTimer = 0;
    Quaternion _startRotation;
    Vector3 _startScale;
};

}  // namespace game
