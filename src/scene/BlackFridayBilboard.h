#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/render/MeshRenderer.h"

namespace game {

// A billboard whose lamps blink: on for a second, off for a second.
class BlackFridayBilboard : public Component {
public:
    std::vector<Ref<MeshRenderer>> _billboardRenderer;  // the second material of each is its lamps
    MaterialRef _lightOnMaterial, _lightOffMaterial;

    void Start() override { StartRoutine(Blink()); }

private:
    Routine Blink();
    void SwitchLights(bool on);
};

}  // namespace game
