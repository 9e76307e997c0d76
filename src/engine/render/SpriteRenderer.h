#pragma once

#include "engine/render/Renderer.h"

namespace engine {

// A picture in the world, in the plane of its object and seen from both sides: the right way round by who looks along
// the object's forward direction. Its middle is at the object. Its material says how it is lit.
class SpriteRenderer : public Renderer {
public:
    SpriteRef sprite;
    Color color;
    bool flipX = false, flipY = false;

    SpriteRenderer();

    // In metres, before the object's scale.
    Vector2 Size() const;

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;
};

}  // namespace engine
