#pragma once

#include "engine/base/Component.h"

namespace engine {
class Animator;
class AudioSource;
}  // namespace engine

namespace game {

namespace Trundor {
class CarController;
}

// At full throttle the rider of the wheelchair pushes its wheels, faster at higher speed. The wind gets louder, too.
class WheelchairAnimation : public Component {
public:
    Ref<Animator> _animator;  // with the bool "Move"
    Ref<AudioSource> _windSound;
    float _minSpeed = 0, _maxSpeed = 20;  // metres a second
    float _minAnimSpeed = 0.6f, _maxAnimSpeed = 1.5f;
    float _minSoundVolume = 0, _maxSoundVolume = 0.4f;

    float GetAnimSpeed(float speed) const;
    float GetSoundVolume(float speed) const;

    void Wake() override;
    void Update() override;

private:
    void SetMoving(bool on);
    void SetWind(float volume);

    Ref<Trundor::CarController> car;
    Ref<Body> body;
    bool _moveAnimation = false;
};

}  // namespace game
