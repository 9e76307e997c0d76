#pragma once

#include "engine/render/Renderer.h"

namespace engine {

// A picture in the world, in the plane of its object and seen from both sides. Its middle is at the object.
class SpriteRenderer : public Renderer {
public:
    SpriteRef sprite;
    Color color;
    bool flipX = false, flipY = false;

    // In metres, without the object's scale.
    Vector2 Size() const;

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;

private:
    MaterialRef shown;  // the material with the sprite's picture
    const Material* shownFrom = nullptr;
};

}  // namespace engine
