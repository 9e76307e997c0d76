#pragma once

#include <map>

#include "engine/input/OnScreenControl.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/Pointer.h"

namespace game {

// The stick under the left thumb. It appears where the player touches its area. Fingers that only rest there, such as a
// second thumb, don't push it.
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
    void OnPointerUp(Pointer& pointer) override;
    void OnEnable() override { Push(); }  // the thumb may still be there
    void OnDisable() override;
    void Wake() override;

private:
    struct Finger {
        Vector2 start, now;  // in the area's coordinates
    };

    void Push();
    void Set(Vector2 newDirection);
    void Release();

    Vector2 direction;
    Vector2 rest;                   // place of the background while nobody touches the stick
    std::map<int, Finger> fingers;  // by the id of the pointer
};

}  // namespace game
