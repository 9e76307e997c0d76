#pragma once

// No scene of the game has it.

#include "engine/base/Component.h"

namespace game {

// Removes what was placed below it.
class PropsCleaner : public Component {
public:
    void Clean();
};

}  // namespace game
