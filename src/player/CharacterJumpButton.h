#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game {

// Tells that the button on its object was clicked.
class CharacterJumpButton : public Component {
public:
    using OnButtonPressedEvent = Event<>;
    OnButtonPressedEvent OnButtonPressed;

    void OnClick() { OnButtonPressed(); }

    void Wake() override;
};

}  // namespace game
