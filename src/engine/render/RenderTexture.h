#pragma once

#include "engine/render/Texture.h"

namespace engine {

// A picture that cameras draw into (Camera::target). Materials and the canvas show it like any other. Its own pixels
// stay blank; Read copies out what was drawn.
class RenderTexture : public Texture {
public:
    RenderTexture(int width, int height) : Texture(width, height) {}

    // What was drawn last. Blank without a window.
    TextureRef Read() const;
};

using RenderTextureRef = std::shared_ptr<RenderTexture>;

}  // namespace engine
