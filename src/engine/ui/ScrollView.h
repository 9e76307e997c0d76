#pragma once

#include "engine/base/Event.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/Pointer.h"

namespace engine {

// Moves its contents behind its rectangle, which should carry a Mask. The contents are pinned to its upper left corner.
// A press between its contents is for no control behind it.
class ScrollView : public Component, public HandlesDrag, public HandlesScroll, public HandlesPress {
public:
    Ref<CanvasRect> content;
    bool horizontal = false, vertical = true;
    bool glides = true;             // goes on a little after it was let go
    float wheelStep = 80;           // canvas units a notch
    Event<Vector2> OnValueChanged;  // the position

    // 0 to 1: left to right, and bottom to top.
    Vector2 Position() const;
    void SetPosition(Vector2 position);
    // Scrolls just as far as it takes to show all of a descendant.
    void Show(const CanvasRect& item);

    void OnDrag(Pointer& pointer) override;
    void OnScroll(Pointer& pointer) override;
    void LateUpdate() override;

private:
    Vector2 Room() const;  // how much larger the contents are
    void MoveBy(Vector2 units);

    Vector2 speed;  // canvas units a second
    Vector2 moved;  // by fingers since the last frame, in canvas units
};

}  // namespace engine
