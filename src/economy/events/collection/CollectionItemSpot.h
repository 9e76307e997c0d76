#pragma once

#include <string>

#include "core/GameObjectType.h"
#include "engine/base/Component.h"
#include "engine/render/SpriteRenderer.h"

namespace game {

// A picture that floats on a map. Whoever walks into it has the thing in his collection from then on. It stands there
// again when he comes back.
class CollectionItemSpot : public Component {
public:
    std::string _itemName;  // a GameObjectType
    Ref<SpriteRenderer> _itemIcon;

    void Hide();

    void Start() override;
    void OnTriggerEnter(Collider& other) override;

private:
    GameObjectType _objectType = GameObjectType::None;
    SpriteRef _sprite;
    bool _isCollected = false;
};

}  // namespace game
