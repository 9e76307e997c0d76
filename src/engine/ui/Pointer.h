#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vector.h"

namespace engine {

// A finger, or the mouse (number -1), as the canvas sees it. The record stays readable while the pointer is down.
// Points are pixels from the lower left.
class Pointer {
public:
    int id = 0;
    Vector2 position;
    Vector2 delta;  // since the last notice
    Vector2 pressPosition;
    Vector2 scroll;  // notches, in OnScroll
    bool isDown = false;
    bool isDragging = false;

    Ref<GameObject> over;     // the uppermost object below the pointer
    Ref<GameObject> pressed;  // the control that was pressed
    Ref<GameObject> dragged;  // the control that hears of its drags
};

// What a component can hear of pointers over its object and what lies below it in the tree. The nearest object that
// listens gets the notice.
class HandlesPress {
public:
    virtual ~HandlesPress() = default;
    virtual void OnPointerDown(Pointer&) {}
    virtual void OnPointerUp(Pointer&) {}  // wherever it is lifted
};
class HandlesHover {
public:
    virtual ~HandlesHover() = default;
    virtual void OnPointerEnter(Pointer&) {}
    virtual void OnPointerExit(Pointer&) {}
};
class HandlesClick {
public:
    virtual ~HandlesClick() = default;
    virtual void OnPointerClick(Pointer&) = 0;  // pressed and lifted over the same control
};
class HandlesDrag {
public:
    virtual ~HandlesDrag() = default;
    virtual void OnBeginDrag(Pointer&) {}
    virtual void OnDrag(Pointer&) = 0;
    virtual void OnEndDrag(Pointer&) {}
};
class HandlesScroll {
public:
    virtual ~HandlesScroll() = default;
    virtual void OnScroll(Pointer&) = 0;
};
// The selected control gets the keyboard.
class HandlesSelect {
public:
    virtual ~HandlesSelect() = default;
    virtual void OnSelect() {}
    virtual void OnDeselect() {}
};

}  // namespace engine
