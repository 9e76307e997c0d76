#pragma once

#include "engine/render/Renderer.h"
#include "scene/ErasedWithMap.h"

namespace game {

// Moves the picture on an incinerator's belt, so that the belt seems to run.
class Incinerator : public Component, public ErasedWithMap {
public:
    Ref<Renderer> beltMeshRenderer;  // one of its materials has the name "Belt"
    float offsetSpeed = 0.4f;        // part of the picture that passes in a second
    void Wake() override;
    void Update() override;

private:
    int belt = -1;  // index of the material "Belt"
    float offset = 0;
};

}  // namespace game
