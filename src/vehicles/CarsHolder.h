#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"

namespace game {

// A zone that offers a vehicle by its number: while the player stands in it, the button to get in refers to this
// object.
class CarsHolder : public Component {
public:
    int index = 0;

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
};

}  // namespace game
