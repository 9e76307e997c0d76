#pragma once

#include <functional>

#include "engine/anim/Ease.h"
#include "engine/base/Routine.h"
#include "engine/ui/CanvasRect.h"

namespace game {

// Slides a panel in and out. It always starts from the opposite end.
class PositionSwitcher : public Component {
public:
    Vector2 openPos, closedPos;
    float transitionTime = 0.25f;  // seconds
    engine::Ease ease = engine::Ease::OutQuad;

    bool IsOpened() const { return isOpened; }  // the panel has slid in completely
    // `seconds` is the duration of the slide; 0: transitionTime.
    void Switch(bool open, std::function<void()> onComplete = {}, float seconds = 0);
    void ShowFor(float seconds);  // slides the panel in, and out again after this time, even if it is hidden meanwhile
    void HideWithAutoDisable();   // slides an open panel out and deactivates it

private:
    static Routine OpenAndClose(Ref<PositionSwitcher> panel, float seconds);

    RoutineHandle showing;  // of ShowFor
    bool isOpened = false;
};

}  // namespace game
