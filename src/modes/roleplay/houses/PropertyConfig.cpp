#include "modes/roleplay/houses/PropertyConfig.h"

#include "core/PictureCache.h"
#include "engine/data/Resources.h"
#include "engine/render/Graphics.h"

namespace game {

const std::vector<PropertyConfig>& PropertyConfig::All() {
    static const std::vector<PropertyConfig> none;
    const auto all = Resources().Load<std::vector<PropertyConfig>>("Configs/Houses");
    return all ? *all : none;  // Resources() keeps the list loaded
}

const GameObject* PropertyConfig::PropertyPrefab() const {
    return Resources().Load<GameObject>("Prefabs/Houses/" + propertyName);
}

SpriteRef PropertyConfig::PropertyPicture() const {
    const TextureRef taken = PictureCache::Get(propertyName, [&]() -> TextureRef {
        const GameObject* house = PropertyPrefab();
        return house ? Graphics().Portrait(*house, 256, Quaternion::Euler(14, 205, 0)) : nullptr;
    });
    return taken ? MakeSprite(taken) : nullptr;
}

}  // namespace game
