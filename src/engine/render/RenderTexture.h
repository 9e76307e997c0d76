#pragma once

#include "engine/render/Texture.h"

namespace engine {

// A picture that cameras draw into (Camera::target). Materials and the canvas show it like any texture. Pixels() stays
// blank: Read returns a copy of what was drawn.
class RenderTexture : public Texture {
public:
    RenderTexture(int width, int height) : Texture(width, height) {}

    // Returns what was drawn last. Blank without a window.
    TextureRef Read() const;
};

using RenderTextureRef = std::shared_ptr<RenderTexture>;

}  // namespace engine
