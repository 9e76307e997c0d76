#pragma once

#include "weapons/Pickup.h"

namespace game {

// A jetpack that lies on a map. The player's tank is filled when he walks into it.
class JeckPackHolder : public Pickup {
public:
    void TakeJeckpack();

    void OnTriggerStay(Collider& other) override;
};

}  // namespace game
