#include "scene/MaterialSetter.h"

#include <algorithm>

#include "engine/data/Resources.h"
#include "engine/render/SkinnedMeshRenderer.h"

namespace game {

void MaterialSetter::Wake() {
    Renderer* renderer = GetComponent<Renderer>();
    const auto original = Resources().Load<Material>(_materialPath);
    if (!renderer || !original) return;
    const auto own = std::make_shared<Material>(*original);
    std::fill(renderer->materials.begin(), renderer->materials.end(), own);
}

}  // namespace game
