#pragma once

#include "engine/anim/Tween.h"
#include "engine/base/Component.h"

namespace game {

// Swings a lamp slowly to and fro.
class LightRotator : public Component {
public:
    Vector3 _targetRotation;  // Euler angles in its parent, degrees
    float _time = 5;          // seconds one way

    void Start() override {
        Tweens::RotateLocal(transform, Quaternion::Euler(_targetRotation), _time).Ease(Ease::InOutSine).Yoyo();
    }
};

}  // namespace game
