#pragma once

#include "engine/render/Renderer.h"
#include "scene/ErasedWithMap.h"

namespace game {

// Keeps the belt of an incinerator running.
class Incinerator : public Component, public ErasedWithMap {
public:
    Ref<Renderer> beltMeshRenderer;  // one of its materials is "Belt"
    float offsetSpeed = 0.4f;        // of the picture, a second
    void Wake() override;
    void Update() override;

private:
    int belt = -1;  // number of the material
    float offset = 0;
};

}  // namespace game
