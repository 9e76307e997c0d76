#pragma once

#include "engine/render/Renderer.h"

namespace engine {

// A mark on a surface, such as a bullet hole or a stain. Its object lies on the surface and looks into it.
class Decal : public Renderer {
public:
    Vector2 size{0.1f, 0.1f};  // in metres
    Color color;

    Decal();

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;
};

}  // namespace engine
