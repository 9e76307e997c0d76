#pragma once

#include <functional>

#include "engine/anim/Ease.h"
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

private:
    bool isOpened = false;
};

}  // namespace game
