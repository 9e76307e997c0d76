#pragma once

#include "engine/ui/CanvasGroup.h"

namespace game {

// A part of the play screen that fades in and out. While it is out its object is switched off.
class FadingElement : public Component {
public:
    Ref<CanvasGroup> _canvasGroup;
    float _fateOutTime = 0.2f;  // seconds

    void Show_FadeIn();
    void Hide_FadeOut();  // showing it meanwhile keeps it

protected:
    // The same for those who may be told several times. They answer whether it changed.
    bool Show();
    bool Hide();

    bool _shown = false;
};

}  // namespace game
