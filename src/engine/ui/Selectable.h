#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"

namespace engine {

// The base of everything that can be operated on a canvas. It answers a press by shrinking a little, and springs back.
class Selectable : public Component, public HandlesPress, public HandlesHover {
public:
    Ref<Graphic> graphic;  // is tinted by the state; absent: the one on this object
    Color normalColor, highlightedColor{1.08f, 1.08f, 1.08f}, pressedColor{0.85f, 0.85f, 0.85f},
        disabledColor{0.6f, 0.6f, 0.6f, 0.5f};
    float pressedScale = 0.95f;

    bool Interactable() const { return interactable; }  // its own switch
    void SetInteractable(bool on);
    bool IsInteractable() const;  // and that of all groups above
    bool IsPressed() const { return pressed; }
    // A gamepad that has chosen it pushes it one way. False lets the choice move on.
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
