#pragma once

// No scene of the game has it.

#include "engine/base/Component.h"

namespace game {

// Keeps a row of tab buttons full: what does not fit into it stands in a column.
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
