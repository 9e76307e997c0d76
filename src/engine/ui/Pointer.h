#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vector.h"

namespace engine {

// A finger, or the mouse (id -1), as controls on a canvas see it. It stays valid while it is down. Points are pixels
// from the lower left.
class Pointer {
public:
    int id = 0;
    Vector2 position;
    Vector2 delta;  // since the last event
    Vector2 pressPosition;
    Vector2 scroll;  // in OnScroll: notches of the mouse wheel
    bool isDown = false;
    bool isDragging = false;

    Ref<GameObject> over;     // the uppermost object under the pointer
    Ref<GameObject> pressed;  // the control on which the pointer went down
    Ref<GameObject> dragged;  // the control whose OnDrag is called
};

// Components implement these interfaces to react to pointers over their object or anything below it in the tree. Only
// the nearest object that implements one is called.
class HandlesPress {
public:
    virtual ~HandlesPress() = default;
    virtual void OnPointerDown(Pointer&) {}
    virtual void OnPointerUp(Pointer&) {}  // also called if the pointer has left the control meanwhile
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
    virtual void OnPointerClick(Pointer&) = 0;  // the pointer went down and up over the same control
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
// For controls that can be selected. Only the selected one gets the keyboard.
class HandlesSelect {
public:
    virtual ~HandlesSelect() = default;
    virtual void OnSelect() {}
    virtual void OnDeselect() {}
};

}  // namespace engine
