#pragma once

#include "engine/render/Renderer.h"

namespace game {

// The belt of an incinerator.
class Incinerator : public Component {
public:
    Ref<Renderer> beltMeshRenderer;
    float offsetSpeed = 0.4f;  // of the picture, a second
    void Wake() override;
    void Update() override;

private:
    int belt = -1;  // number of the material
    float offset = 0;
};

}  // namespace game
