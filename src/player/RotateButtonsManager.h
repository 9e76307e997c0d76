#pragma once

#include <array>

#include "core/Singleton.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/Pointer.h"

namespace game {

// One of the four arrows that turn the object in the gravity gun.
class RotateButton : public Component, public HandlesPress {
public:
    Vector3 dir;  // axis of the turn, from the player's point of view
};

// The four arrows that turn the object in the gravity gun; the arrow keys do the same. They are shown while the gun
// holds something.
class RotateButtonsManager : public NewestSingleton<RotateButtonsManager> {
public:
    std::array<Ref<CanvasRect>, 4> buttons;  // up, right, down, left
    float lenght = 52;                       // canvas units from the middle to each arrow
    float speed = 90;                        // degrees a second

    void Update() override;
};

}  // namespace game
