#include "weapons/legacy/LightningScript.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/RandomSource.h"
#include "engine/render/Light.h"

namespace game::Ombrevo::Kestrune::Legacy {

void LightningScript::OnEnable() { StartRoutine(Storm()); }

void LightningScript::OnDisable() {
    if (auto* light = GetComponent<Light>()) light->SetEnabled(false);
}

Routine LightningScript::Storm() {
    const Ref<Light> light(GetComponent<Light>());  // the storm ends if the light is removed
    if (!light) co_return;
    light->SetEnabled(false);
    while (true) {
        co_await Seconds(Random().Range(minWait, maxWait));
        for (int flashes = Random().Range(2, 5); flashes > 0; --flashes) {
            light->intensity = intensity * Random().Range(0.4f, 1.0f);
            light->SetEnabled(true);
            co_await Seconds(Random().Range(0.04f, 0.1f));
            light->SetEnabled(false);
            co_await Seconds(Random().Range(0.03f, 0.12f));
        }
        co_await Seconds(Random().Range(minThunderDelay, maxThunderDelay));
        if (auto* source = GetComponent<AudioSource>(); source && !thunderSounds.empty())
            source->PlayOneShot(Random().Pick(thunderSounds));
    }
}

}  // namespace game::Ombrevo::Kestrune::Legacy
