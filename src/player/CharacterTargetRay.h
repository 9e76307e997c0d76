#pragma once

#include "engine/base/Component.h"

namespace game {

// Holds the point at which others aim when they aim at the player.
class CharacterTargetRay : public Component {
public:
    Ref<GameObject> targetObj;

    Transform* CurrentTargetPoint() const { return targetObj ? &targetObj->GetTransform() : &transform; }
};

}  // namespace game
