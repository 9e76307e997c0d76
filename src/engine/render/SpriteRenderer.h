#pragma once

#include "engine/render/Renderer.h"

namespace engine {

// Shows a picture in the world, in the plane of its object and visible from both sides. It is the right way round when
// looked at along the object's forward direction. Its middle is at the object; its material says how it is lit.
class SpriteRenderer : public Renderer {
public:
    SpriteRef sprite;
    Color color;
    bool flipX = false, flipY = false;

    SpriteRenderer();

    // In metres, without the object's scale.
    Vector2 Size() const;

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;
};

}  // namespace engine
