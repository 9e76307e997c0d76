#pragma once

#include <array>

#include "core/Singleton.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/Pointer.h"

namespace game {

// One of the four arrows that turn what the gravity gun holds.
class RotateButton : public Component, public HandlesPress {
public:
    Vector3 dir;  // the axis, as the player sees it

    void OnPointerDown(Pointer&) override;
    void OnPointerUp(Pointer&) override;
};

// The arrows round their middle; the arrow keys do the same. They show while the gun holds something.
class RotateButtonsManager : public NewestSingleton<RotateButtonsManager> {
public:
    std::array<Ref<CanvasRect>, 4> buttons;  // up, right, down, left
    float lenght = 52;                       // from the middle to each, canvas units
    float speed = 90;                        // degrees a second

    void Hold(RotateButton* button) { currentButtton = Ref<RotateButton>(button); }

    void OnDisable() override { Hold(nullptr); }
    void Update() override;

private:
    Ref<RotateButton> currentButtton;
};

}  // namespace game
