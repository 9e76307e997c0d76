#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"
#include "engine/physics/Collider.h"

namespace game {

// Removes the walls of a generated maze that touch this object's trigger.
class CellRemover : public Component {
public:
    void OnTriggerEnter(Collider& other) override {
        if (other.Tag() == "WallCell") Destroy(other.gameObject);
    }
};

}  // namespace game
