#include "modes/roleplay/police/PoliceLight.h"

#include "engine/anim/Tween.h"
#include "vehicles/CarController.h"

namespace game {

MethodTable PoliceLight::Methods() {
    return Component::Methods().With({{"SwitchActive", &PoliceLight::SwitchActive, Caller::Owner}});
}

void PoliceLight::Start() {
    carController = Ref<Trundor::CarController>(GetComponentInParent<Trundor::CarController>(true));
    if (mesh)
        for (const MaterialRef& material : mesh->materials)
            defaultMaterials.push_back(std::make_shared<Material>(*material));
    if (isActive)  // the call that switched it on came before this, if the player has just joined
        SwitchActive(true);
    else
        TurnOff();
}

void PoliceLight::SwitchActive(bool on) {
    isActive = on;
    StopRoutine(blinkingRoutine);
    TurnOff();
    if (on) blinkingRoutine = StartRoutine(Blink());
    if (audioSource) Tweens::Value(*audioSource, &AudioSource::volume, on ? 1.0f : 0.0f, 0.1f);
}

void PoliceLight::Update() {
    if (audioSource && carController) audioSource->SetEnabled(carController->IsManned());
}

void PoliceLight::TurnOff() {
    for (const PoliceLightStruct& lamp : lights)
        if (lamp.light) lamp.light->SetActive(false);
    if (!defaultMaterials.empty()) mesh->materials = defaultMaterials;
}

Routine PoliceLight::Blink() {
    const float pause = switchTime / float(2 * blinksInOneSwitch);
    for (size_t turn = 0; isActive && !lights.empty(); ++turn) {
        const PoliceLightStruct& lamp = lights[turn % lights.size()];
        for (int flash = 0; flash < blinksInOneSwitch; ++flash) {
            if (lamp.light) lamp.light->SetActive(true);
            if (mesh && lamp.materialIndex < int(mesh->materials.size()))
                mesh->materials[size_t(lamp.materialIndex)] = lamp.onMaterial;
            co_await Seconds(pause);
            TurnOff();
            co_await Seconds(pause);
        }
    }
}

}  // namespace game
