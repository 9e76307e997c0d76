#pragma once

#include "weapons/Pickup.h"

namespace game {

// A jetpack that lies about: walking into it fills the tank.
class JeckPackHolder : public Pickup {
public:
    void TakeJeckpack();

    void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
