#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/render/MeshRenderer.h"

namespace game {

// A billboard whose lamps go on and off, a second each.
class BlackFridayBilboard : public Component {
public:
    std::vector<Ref<MeshRenderer>> _billboardRenderer;  // their second material is the lamps
    MaterialRef _lightOnMaterial, _lightOffMaterial;

    void Start() override { StartRoutine(Blink()); }

private:
    Routine Blink();
    void SwitchLights(bool on);
};

}  // namespace game
