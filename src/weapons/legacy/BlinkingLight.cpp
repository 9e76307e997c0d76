#include "weapons/legacy/BlinkingLight.h"

#include "engine/base/Routine.h"
#include "engine/render/Light.h"

namespace game::Ombrevo::Kestrune::Legacy {

void BlinkingLight::OnEnable() { StartRoutine(Blink()); }

Routine BlinkingLight::Blink() {
    auto* light = GetComponent<Light>();
    while (light) {
        light->SetEnabled(true);
        co_await Seconds(onTime);
        light->SetEnabled(false);
        co_await Seconds(offTime);
    }
}

}  // namespace game::Ombrevo::Kestrune::Legacy
