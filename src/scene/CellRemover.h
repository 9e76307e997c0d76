#pragma once

// No scene of the game has it.

#include "engine/base/Component.h"
#include "engine/physics/Collider.h"

namespace game {

// Clears the walls of a generated maze that reach into it.
class CellRemover : public Component {
public:
    void OnTriggerEnter(Collider& other) override {
        if (other.Tag() == "WallCell") Destroy(other.gameObject);
    }
};

}  // namespace game
