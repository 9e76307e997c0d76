#pragma once

#include <vector>

#include "engine/render/MeshRenderer.h"

namespace game::Logic::StealMode {

// Lets the player see through what he carries before his eyes.
class MaterialTransparency : public Component {
public:
    float alpha = 0.45f;

    void SetTransparent(bool on);

private:
    struct Part {
        Ref<Renderer> _meshRenderer;
        std::vector<MaterialRef> _defaultMaterials, _transparentMaterials;
    };
    std::vector<Part> parts;  // found when they are first needed
    bool _isTransparent = false;
};

}  // namespace game::Logic::StealMode
