#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/render/Texture.h"

namespace engine {
class GameObject;
}

namespace game {

// A house that can be bought in the role-play city. assets/Configs/Houses.json lists them in the order of the window.
struct PropertyConfig {
    enum class PropertySize { Small, Medium, Large };

    PropertySize propertySize = PropertySize::Small;
    int propertyId = 0;  // id of the house on the servers
    std::string propertyName;
    int propertyPrice = 0;  // coins

    SpriteRef PropertyPicture() const;
    const GameObject* PropertyPrefab() const;  // has a Property component

    static const std::vector<PropertyConfig>& All();

    RECORD_FIELDS(propertySize, propertyId, propertyName, propertyPrice)
};

}  // namespace game
