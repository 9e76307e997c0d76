#pragma once

#include "engine/base/Component.h"
#include "engine/math/Curve.h"
#include "engine/render/Light.h"

namespace game::TarnwickOnline {

// Fades a lamp in whenever this object is switched on, as in a hangar.
class LightAnimator : public Component {
public:
    Ref<Light> m_Light;
    float maxIntensity = 1;
    float animationLength = 1;                  // seconds
    Curve intensityCurve = Curve::Constant(1);  // share of maxIntensity, over the time from 0 to 1

    void OnEnable() override;
    void Update() override;

private:
    double startTime = 0;
    bool animationStarted = false;
};

}  // namespace game::TarnwickOnline
