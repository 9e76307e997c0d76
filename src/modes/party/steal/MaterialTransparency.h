#pragma once

#include <vector>

#include "engine/render/MeshRenderer.h"

namespace game::Logic::StealMode {

// Makes a figure transparent while the player carries it, because it is right in front of the camera.
class MaterialTransparency : public Component {
public:
    float alpha = 0.45f;

    void SetTransparent(bool on);

private:
    struct Part {
        Ref<Renderer> _meshRenderer;
        std::vector<MaterialRef> _defaultMaterials, _transparentMaterials;
    };
    std::vector<Part> parts;  // filled when first needed
    bool _isTransparent = false;
};

}  // namespace game::Logic::StealMode
