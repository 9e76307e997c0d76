#include "engine/render/Graphics.h"

#include <algorithm>

namespace engine {

GraphicsSystem& Graphics() { return World::Current().Module<GraphicsSystem>(); }

Painter& ScreenPainter() { return Graphics().painter; }

const std::vector<std::string>& GraphicsSystem::QualityNames() {
    static const std::vector<std::string> names{"Very Low", "Low", "Medium", "High", "Very High", "Ultra"};
    return names;
}

void GraphicsSystem::SetQuality(int level) { quality = std::clamp(level, 0, int(QualityNames().size()) - 1); }

void GraphicsSystem::ReadInput() { painter.Clear(); }

void GraphicsSystem::Draw() {}

TextureRef GraphicsSystem::Capture() const { return nullptr; }

TextureRef GraphicsSystem::Read(const RenderTexture& texture) const {
    return std::make_shared<Texture>(texture.Width(), texture.Height());
}

}  // namespace engine
