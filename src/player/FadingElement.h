#pragma once

#include "engine/ui/CanvasGroup.h"

namespace game {

// A part of the play screen that fades in and out. Its object is inactive while it is faded out.
class FadingElement : public Component {
public:
    Ref<CanvasGroup> _canvasGroup;
    float _fateOutTime = 0.2f;  // seconds

    void Show_FadeIn();
    void Hide_FadeOut();  // Show_FadeIn during the fade cancels it

protected:
    // The same, but repeated calls have no effect. Return true if the state changed.
    bool Show();
    bool Hide();

    bool _shown = false;
};

}  // namespace game
