#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"

namespace engine {

// Base of everything on a canvas that can be operated, such as buttons. While pressed it shrinks a little, then springs
// back.
class Selectable : public Component, public HandlesPress, public HandlesHover {
public:
    Ref<Graphic> graphic;  // tinted to show the state; null: the one on this object
    Color normalColor, highlightedColor{1.08f, 1.08f, 1.08f}, pressedColor{0.85f, 0.85f, 0.85f},
        disabledColor{0.6f, 0.6f, 0.6f, 0.5f};
    float pressedScale = 0.95f;

    bool Interactable() const { return interactable; }  // as set with SetInteractable
    void SetInteractable(bool on);
    bool IsInteractable() const;  // false also if a group above isn't interactable
    bool IsPressed() const { return pressed; }
    // Called when a gamepad has chosen this control and is pushed in a direction. Returns false to let the choice move
    // on.
    virtual bool Push(Vector2 /*direction*/) { return false; }

    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer& pointer) override;
    void OnPointerEnter(Pointer& pointer) override;
    void OnPointerExit(Pointer& pointer) override;
    void OnEnable() override { ShowState(); }
    void OnDisable() override;

protected:
    void ShowState();

private:
    void ScaleTo(float scale, bool springs);

    bool interactable = true;
    bool pressed = false;
    bool hovered = false;
};

}  // namespace engine
