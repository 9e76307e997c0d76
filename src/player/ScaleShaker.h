#pragma once

#include "engine/anim/Tween.h"
#include "engine/base/Component.h"

namespace game {

// Makes its object swell again and again, to be noticed.
class ScaleShaker : public Component {
public:
    float targetScaleMult = 1.3f;  // relative to the object's usual size
    float tweenTime = 0.5f;        // seconds for growing, and the same for shrinking
    bool startAutomatic = true;

    bool IsBouncing() const { return sequence.IsPlaying(); }
    void Bounce();
    void StopBounce();

    void Start() override;
    void OnDisable() override { StopBounce(); }

private:
    Tween sequence;
    Vector3 defaultScale = Vector3::One;
};

}  // namespace game
