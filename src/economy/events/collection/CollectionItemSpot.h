#pragma once

#include <string>

#include "core/GameObjectType.h"
#include "engine/base/Component.h"
#include "engine/render/SpriteRenderer.h"

namespace game {

// A picture that floats on a map. When the player walks into it, its thing joins his collection for good. The picture
// is there again when he returns to the map.
class CollectionItemSpot : public Component {
public:
    std::string _itemName;  // a GameObjectType
    Ref<SpriteRenderer> _itemIcon;

    void Hide();

    void Start() override;
    void OnTriggerStay(Collider& other) override;

private:
    GameObjectType _objectType = GameObjectType::None;
    SpriteRef _sprite;
    bool _isCollected = false;
};

}  // namespace game
