#include "weapons/legacy/BlinkingLight.h"

#include "engine/base/Routine.h"
#include "engine/render/Light.h"

namespace game::Ombrevo::Kestrune::Legacy {

void BlinkingLight::OnEnable() { StartRoutine(Blink()); }

Routine BlinkingLight::Blink() {
    const Ref<Light> light(GetComponent<Light>());
    while (light) {
        light->SetEnabled(true);
        co_await Seconds(onTime);
        if (light) light->SetEnabled(false);
        co_await Seconds(offTime);
    }
}

}  // namespace game::Ombrevo::Kestrune::Legacy
