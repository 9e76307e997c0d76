#pragma once

#include <functional>

#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"

namespace game {

// A button that fades in when it is of use and out when it is not.
class ButtonUI : public Component {
public:
    Ref<Button> _button;
    Ref<CanvasGroup> _canvasGroup;

    void Initialize(std::function<void()> onClick);
    void ShowButton();
    void HideButton();

private:
    bool _shown = false;
};

}  // namespace game
