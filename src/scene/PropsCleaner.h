#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"

namespace game {

// Removes those children that have children of their own, which are the places where something was put.
class PropsCleaner : public Component {
public:
    void Clean();
};

}  // namespace game
