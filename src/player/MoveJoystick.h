#pragma once

#include "engine/input/OnScreenControl.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/Pointer.h"

namespace game {

// The stick under the left thumb. It appears where the player touches its area.
class MoveJoystick : public OnScreenControl, public HandlesDrag, public HandlesPress {
public:
    // Sets the place of the background while nobody touches the stick.
    void SetDefaultPosition(Vector2 position) { rest = position; }

    Ref<CanvasRect> background, handle;
    float radius = 70;  // canvas units that the handle can move away from the middle

    Vector2 Direction() const { return direction; }  // of length 1 at most
    float Horizontal() const { return direction.x; }
    float Vertical() const { return direction.y; }

    void OnPointerDown(Pointer& pointer) override;
    void OnDrag(Pointer& pointer) override;
    void OnPointerUp(Pointer&) override { Release(); }
    void OnDisable() override;
    void Wake() override;

private:
    void Set(Vector2 newDirection);
    void Release();

    Vector2 direction;
    Vector2 rest;    // place of the background while nobody touches the stick
    Vector2 middle;  // where the current touch began, in the area's coordinates
};

}  // namespace game
