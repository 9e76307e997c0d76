#pragma once

#include <functional>

#include "engine/ui/Button.h"

namespace game {

// A button that shrinks while it is pressed and calls functions on press and release. With several fingers on it, only
// the last one that is lifted releases it.
class ButtonExtended : public Button {
public:
    float _scaleMin = 0.93f;
    float _scaleUpDuration = 0.15f;  // seconds

    ButtonExtended() { pressedScale = 1; }
    // Sets both functions. They replace the earlier ones.
    void AddListeners(std::function<void(Pointer&)> onPointerDown, std::function<void(Pointer&)> onPointerUp);

    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer& pointer) override;

private:
    std::function<void(Pointer&)> OnPointerDownCallback, OnPointerUpCallback;
};

}  // namespace game
