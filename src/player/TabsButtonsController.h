#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"

namespace game {

// Keeps a row of tab buttons full: the buttons that don't fit into it are in a column.
class TabsButtonsController : public Component {
public:
    struct ButtonsAndCapacity {
        Ref<Transform> parent;
        int capacity = 0;
    };

    ButtonsAndCapacity horizontalButtons, verticalButtons;

    void Align();
};

}  // namespace game
