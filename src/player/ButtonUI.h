#pragma once

#include <functional>

#include "engine/ui/Button.h"
#include "player/FadingElement.h"

namespace game {

// A button that fades in when it is of use and out when it is not.
class ButtonUI : public FadingElement {
public:
    Ref<Button> _button;

    void Initialize(std::function<void()> onClick);
    void ShowButton() { Show(); }
    void HideButton() { Hide(); }
};

}  // namespace game
