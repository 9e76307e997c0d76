#pragma once

#include <functional>

#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"

namespace game {

// A small pop-up over the play screen that asks one question: the player confirms or rejects. It fades in and out.
class UIOffer : public Component {
public:
    Ref<CanvasGroup> _canvasGroup;  // its object is the pop-up
    Ref<Button> _confirmButton, _rejectButton;
    float _fateOutTime = 0.2f;  // seconds

    // Says what the buttons do from now on; either may do nothing.
    void Initialize(std::function<void()> onConfirm, std::function<void()> onReject);
    void Show();
    void Hide();
    bool IsShown() const { return _shown; }

private:
    bool _shown = false;
};

}  // namespace game
