#pragma once

#include "engine/base/Event.h"
#include "engine/ui/Selectable.h"

namespace engine {

class Image;

// A value that is dragged along its rectangle. Not interactable, it is a bar that shows something.
class Slider : public Selectable, public HandlesDrag {
public:
    Ref<CanvasRect> fill;    // spans from the start to the value
    Ref<CanvasRect> handle;  // stands at the value
    bool vertical = false;
    Event<float> OnValueChanged;

    Slider() { pressedScale = 1; }

    float Value() const { return value; }
    void SetValue(float newValue);
    void SetSilently(float newValue);
    float Min() const { return min; }
    float Max() const { return max; }
    void SetRange(float newMin, float newMax);
    void SetWholeNumbers(bool on);
    float Part() const;  // 0 to 1

    bool Push(Vector2 direction) override;  // a twentieth of the way
    void OnPointerDown(Pointer& pointer) override;
    void OnDrag(Pointer& pointer) override;
    void OnEnable() override;

private:
    void Set(float newValue, bool silently);
    void Show();

    float value = 0, min = 0, max = 1;
    bool wholeNumbers = false;
};

}  // namespace engine
