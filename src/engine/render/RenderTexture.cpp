#include "engine/render/RenderTexture.h"

#include "engine/render/Graphics.h"

namespace engine {

TextureRef RenderTexture::Read() const { return Graphics().Read(*this); }

}  // namespace engine
