#include "scene/BlackFridayBilboard.h"

#include "engine/base/Coroutine.h"

namespace game {

Routine BlackFridayBilboard::Blink() {
    for (bool on = false;; on = !on) {
        SwitchLights(on);
        co_await Seconds(1);
    }
}

void BlackFridayBilboard::SwitchLights(bool on) {
    if (_billboardRenderer.empty() || !_billboardRenderer[0]) return;
    auto materials = _billboardRenderer[0]->materials;
    if (materials.size() < 2) return;
    materials[1] = on ? _lightOnMaterial : _lightOffMaterial;
    for (const Ref<MeshRenderer>& renderer : _billboardRenderer)
        if (renderer) renderer->materials = materials;
}

}  // namespace game
