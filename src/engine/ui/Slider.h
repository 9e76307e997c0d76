#pragma once

#include "engine/base/Event.h"
#include "engine/ui/Selectable.h"

namespace engine {

class Image;

// Lets the player drag a value along its rectangle. If it isn't interactable, it only shows the value.
class Slider : public Selectable, public HandlesDrag {
public:
    Ref<CanvasRect> fill;    // covers the way from the start to the value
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
    float Part() const;  // the value as a share of the range, 0 to 1

    bool Push(Vector2 direction) override;  // moves by a twentieth of the range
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
