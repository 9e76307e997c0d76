#include "modes/party/steal/MaterialTransparency.h"

namespace game::Logic::StealMode {

void MaterialTransparency::SetTransparent(bool on) {
    if (on == _isTransparent) return;
    _isTransparent = on;
    if (parts.empty())
        for (MeshRenderer* renderer : GetComponentsInChildren<MeshRenderer>(true)) {
            Part part{renderer, renderer->materials, {}};
            for (const MaterialRef& material : renderer->materials) {
                auto clear = material ? std::make_shared<Material>(*material) : std::make_shared<Material>();
                clear->transparent = true;
                clear->color.a = alpha;
                part._transparentMaterials.push_back(clear);
            }
            parts.push_back(std::move(part));
        }
    for (const Part& part : parts)
        if (part._meshRenderer)
            part._meshRenderer->materials = on ? part._transparentMaterials : part._defaultMaterials;
}

}  // namespace game::Logic::StealMode
