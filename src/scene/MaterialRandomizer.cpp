#include "scene/MaterialRandomizer.h"

#include "engine/base/RandomSource.h"
#include "engine/render/Renderer.h"

namespace game {

void MaterialRandomizer::Start() {
    Renderer* renderer = GetComponent<Renderer>();
    if (!renderer || materials.empty()) return;
    const MaterialRef& chosen = Random().Pick(materials);
    if (renderer->materials.empty())
        renderer->materials.push_back(chosen);
    else
        renderer->materials[0] = chosen;
}

}  // namespace game
