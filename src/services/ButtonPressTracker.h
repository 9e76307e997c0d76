#pragma once

#include "engine/base/Component.h"

namespace game {

// Counts how often the player presses a button of those that stand when the scene opens.
class ButtonPressTracker : public Component {
public:
    void Start() override { StartRoutine(FindButtons()); }

private:
    Routine FindButtons();
    void Count();
};

}  // namespace game
