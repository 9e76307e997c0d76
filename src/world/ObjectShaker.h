#pragma once

#include "engine/base/Component.h"

namespace game {

// Makes its object wobble for a while, and come to rest as it was.
class ObjectShaker : public Component {
public:
    float _rotationStrength = 5;                // degrees
    float _scaleStrength = 0.05f;               // part of its size
    float _duration = 1, _fadeOutTime = 0.75f;  // seconds, one after the other
    bool _startShake = false;

    void StartShake();  // one that is going on is not begun anew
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
