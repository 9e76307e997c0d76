#pragma once

#include <functional>

#include "engine/anim/Ease.h"
#include "engine/base/Routine.h"
#include "engine/ui/CanvasRect.h"

namespace game {

// Slides a panel in and out, always from the other end.
class PositionSwitcher : public Component {
public:
    Vector2 openPos, closedPos;
    float transitionTime = 0.25f;  // seconds
    engine::Ease ease = engine::Ease::OutQuad;

    bool IsOpened() const { return isOpened; }  // it has arrived
    // Seconds: 0 stands for the usual time.
    void Switch(bool open, std::function<void()> onComplete = {}, float seconds = 0);
    void ShowFor(float seconds);  // and out again, also when it is hidden meanwhile
    void HideWithAutoDisable();   // an open panel

private:
    static Routine OpenAndClose(Ref<PositionSwitcher> panel, float seconds);

    bool isOpened = false;
};

}  // namespace game
