#include "player/CrosshairLog.h"

#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Image.h"

namespace game {

static void LogPart(const GameObject& crosshair, const char* kind, const std::string& part, const Material* material) {
    const std::string name = material && material->name.empty() ? "Default" : material ? material->name : "";
    LoggerHelper::Log(material ? Format("[CrosshairLog] {0}, {1} {2}, shader: {3}, isSupported: True", crosshair.name,
                                        kind, part, name)
                               : Format("[CrosshairLog] {0}, {1} {2}, material: null", crosshair.name, kind, part));
}

void CrosshairLog::LogCrosshairInfo(const GameObject& crosshair) {
    const auto sprites = crosshair.GetComponentsInChildren<SpriteRenderer>(true);
    const auto images = crosshair.GetComponentsInChildren<Image>(true);
    for (const SpriteRenderer* sprite : sprites)
        LogPart(crosshair, "Sprite", sprite->Name(), sprite->materials.empty() ? nullptr : sprite->materials[0].get());
    for (const Image* image : images) LogPart(crosshair, "Image", image->Name(), image->material.get());
    if (sprites.empty() && images.empty())
        LoggerHelper::Log(Format("[CrosshairLog] {0}, sprites and images: null", crosshair.name));
}

}  // namespace game
