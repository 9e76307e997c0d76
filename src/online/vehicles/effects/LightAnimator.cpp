#include "online/vehicles/effects/LightAnimator.h"

#include "engine/base/Clock.h"

namespace game::TarnwickOnline {

void LightAnimator::OnEnable() {
    startTime = Time().Now();
    animationStarted = true;
}

void LightAnimator::Update() {
    if (!animationStarted || !m_Light) return;
    const float amount = animationLength > 0 ? float(Time().Now() - startTime) / animationLength : 2;
    animationStarted = amount <= 1;
    m_Light->intensity = intensityCurve(std::min(amount, 1.0f)) * maxIntensity;
}

}  // namespace game::TarnwickOnline
