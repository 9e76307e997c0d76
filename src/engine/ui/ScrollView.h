#pragma once

#include "engine/base/Event.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/Pointer.h"

namespace engine {

// Scrolls its content within its rectangle, which should carry a Mask. The content must be pinned to the upper left
// corner. Presses beside the content do not reach controls behind this one.
class ScrollView : public Component, public HandlesDrag, public HandlesScroll, public HandlesPress {
public:
    Ref<CanvasRect> content;
    bool horizontal = false, vertical = true;
    bool glides = true;             // goes on scrolling a little after the finger was lifted
    float wheelStep = 80;           // canvas units for a notch of the mouse wheel
    Event<Vector2> OnValueChanged;  // with the new position

    // From 0 (left, bottom) to 1 (right, top).
    Vector2 Position() const;
    void SetPosition(Vector2 position);
    // Scrolls as far as needed to show all of `item`, which lies anywhere below the content.
    void Show(const CanvasRect& item);
    // Whether it still moves so fast after a drag that a finger that comes down on it can only mean to stop it.
    bool IsRushing() const;

    void OnDrag(Pointer& pointer) override;
    void OnScroll(Pointer& pointer) override;
    void LateUpdate() override;
    void OnDisable() override { speed = {}; }  // a list stands still when its window opens again

private:
    Vector2 Room() const;        // how much larger the content is than the view
    bool MoveBy(Vector2 units);  // returns false if there is no room

    Vector2 speed;  // canvas units a second
    Vector2 moved;  // by fingers since the last frame, in canvas units
};

}  // namespace engine
