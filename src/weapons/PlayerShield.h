#pragma once

#include "engine/physics/Collider.h"

namespace game {

// A bubble in which neither bombs nor actors reach the player. His own shots leave it.
class PlayerShield : public Component {
public:
    float Radius = 4;                // metres
    Ref<engine::Collider> Collider;  // on the layer "Wall"

    bool IsObjectInShield(Vector3 position) const {
        return Vector3::Distance(transform.Position(), position) < Radius - 0.3f;
    }
};

}  // namespace game
