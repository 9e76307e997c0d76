#include "modes/roleplay/PoliceLight.h"

namespace game {

MethodTable PoliceLight::Methods() {
    return Component::Methods().With({{"SwitchActive", &PoliceLight::SwitchActive, Caller::Anybody}});
}

void PoliceLight::SwitchActive(bool on) {
    isActive = on;
    for (const Ref<GameObject>& light : lights)
        if (light) light->SetActive(on);
}

}  // namespace game
