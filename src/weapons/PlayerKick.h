#pragma once

#include "core/Singleton.h"

namespace game {

// The player's foot: pushes what stands right in front of him.
class PlayerKick : public NewestSingleton<PlayerKick> {
public:
    float reach = 2;  // metres
    float force = 30;

    void Kick();
};

}  // namespace game
