#include "engine/ui/Slider.h"

#include <algorithm>
#include <cmath>

namespace engine {

float Slider::Part() const { return max > min ? (value - min) / (max - min) : 0; }

void Slider::SetValue(float newValue) { Set(newValue, false); }
void Slider::SetSilently(float newValue) { Set(newValue, true); }

void Slider::SetRange(float newMin, float newMax) {
    min = newMin;
    max = newMax;
    Set(value, false);
    Show();
}

void Slider::SetWholeNumbers(bool on) {
    wholeNumbers = on;
    Set(value, false);
}

void Slider::Set(float newValue, bool silently) {
    if (!std::isfinite(newValue)) return;
    if (wholeNumbers) newValue = std::nearbyint(newValue);
    newValue = std::clamp(newValue, min, std::max(min, max));
    if (newValue == value) return;
    value = newValue;
    Show();
    if (!silently) OnValueChanged(value);
}

void Slider::Show() {
    const float part = Part();
    if (fill) fill->SetAnchors({0, 0}, vertical ? Vector2(1, part) : Vector2(part, 1));
    if (handle) {
        const Vector2 at = vertical ? Vector2(0.5f, part) : Vector2(part, 0.5f);
        handle->SetAnchors(at, at);
    }
}

void Slider::OnEnable() {
    Selectable::OnEnable();
    Show();
}

bool Slider::Push(Vector2 direction) {
    const float way = vertical ? direction.y : direction.x;
    if (way == 0) return false;
    const float step = (max - min) / 20, before = value;
    SetValue(value + way * (wholeNumbers ? std::max(1.0f, std::round(step)) : step));
    return value != before;
}

void Slider::OnPointerDown(Pointer& pointer) {
    Selectable::OnPointerDown(pointer);
    OnDrag(pointer);
}

void Slider::OnDrag(Pointer& pointer) {
    if (!IsInteractable()) return;
    auto* rect = GetComponent<CanvasRect>();
    const Rect area = rect->LocalRect();
    const Vector2 point = rect->ScreenToLocal(pointer.position);
    const float part = vertical ? (point.y - area.y) / area.height : (point.x - area.x) / area.width;
    SetValue(min + (max - min) * std::clamp(part, 0.0f, 1.0f));
}

}  // namespace engine
