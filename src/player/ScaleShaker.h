#pragma once

#include "engine/anim/Tween.h"
#include "engine/base/Component.h"

namespace game {

// Makes its object swell again and again, to be noticed.
class ScaleShaker : public Component {
public:
    float scale = 1.15f;
    float seconds = 0.35f;

    bool IsBouncing() const { return sequence.IsPlaying(); }
    void Bounce();
    void StopBounce();

    void OnDisable() override { StopBounce(); }

private:
    Tween sequence;
    Vector3 defaultScale = Vector3::One;
};

}  // namespace game
