#pragma once

#include "engine/render/Renderer.h"

namespace engine {

// A mark on a surface: bullet holes, stains. It lies at its object, which looks into the surface.
class Decal : public Renderer {
public:
    Vector2 size{0.1f, 0.1f};  // in metres
    Color color;

    Decal();

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;
};

}  // namespace engine
