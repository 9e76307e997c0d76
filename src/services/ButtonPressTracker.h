#pragma once

#include "engine/base/Component.h"

namespace game {

// Counts how often the player presses any button. It knows only the buttons that exist one second after the scene has
// opened.
class ButtonPressTracker : public Component {
public:
    void Start() override { StartRoutine(FindButtons()); }

private:
    Routine FindButtons();
    void Count();
};

}  // namespace game
