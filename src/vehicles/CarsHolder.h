#pragma once

// No scene of the game has it.

#include "engine/base/Component.h"

namespace game {

// A vehicle that is offered by its number: while the player stands in its zone, the button to get in knows it.
class CarsHolder : public Component {
public:
    int index = 0;

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
};

}  // namespace game
