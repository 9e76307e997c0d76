#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/ui/CanvasSystem.h"

namespace engine {

Vector2 ScrollView::Room() const {
    const Vector2 room = content->Size() - GetComponent<CanvasRect>()->Size();
    return {std::max(0.0f, room.x), std::max(0.0f, room.y)};
}

Vector2 ScrollView::Position() const {
    if (!content) return {0, 1};
    const Vector2 room = Room(), at = content->AnchoredPosition();
    return {room.x > 0 ? -at.x / room.x : 0, room.y > 0 ? 1 - at.y / room.y : 1};
}

void ScrollView::SetPosition(Vector2 position) {
    if (!content) return;
    const Vector2 room = Room();
    speed = {};
    MoveBy(Vector2(-std::clamp(position.x, 0.0f, 1.0f) * room.x, (1 - std::clamp(position.y, 0.0f, 1.0f)) * room.y) -
           content->AnchoredPosition());
}

bool ScrollView::MoveBy(Vector2 units) {
    if (!content) return false;
    const Vector2 room = Room(), before = content->AnchoredPosition();
    Vector2 at = before + Vector2(horizontal ? units.x : 0, vertical ? units.y : 0);
    at = {std::clamp(at.x, -room.x, 0.0f), std::clamp(at.y, 0.0f, room.y)};
    if (at == before) return false;
    content->SetAnchoredPosition(at);
    OnValueChanged(Position());
    return true;
}

void ScrollView::Show(const CanvasRect& item) {
    auto* window = GetComponent<CanvasRect>();
    const Rect view = window->LocalRect(), area = item.LocalRect();
    auto corner = [&](float x, float y) {
        return Vector2(window->transform.InverseTransformPoint(item.transform.TransformPoint({x, y, 0})));
    };
    const Vector2 low = corner(area.x, area.y), high = corner(area.x + area.width, area.y + area.height);
    auto shift = [](float low, float high, float viewLow, float viewHigh) {
        return low < viewLow ? viewLow - low : high > viewHigh ? viewHigh - high : 0;
    };
    MoveBy({shift(low.x, high.x, view.x, view.x + view.width), shift(low.y, high.y, view.y, view.y + view.height)});
}

void ScrollView::OnDrag(Pointer& pointer) {
    const Vector2 scale(transform.LossyScale());
    const Vector2 units{horizontal ? pointer.delta.x / scale.x : 0, vertical ? pointer.delta.y / scale.y : 0};
    MoveBy(units);
    moved += units;
}

void ScrollView::OnScroll(Pointer& pointer) {
    speed = {};
    MoveBy(vertical ? Vector2(0, -pointer.scroll.y * wheelStep) : Vector2(pointer.scroll.y * wheelStep, 0));
}

bool ScrollView::IsRushing() const {
    constexpr float aimable = 200;  // canvas units a second: the player can still hit a row that he means
    return speed.Length() > aimable;
}

void ScrollView::LateUpdate() {
    const float seconds = Time().RealDelta();
    const Vector2 dragged = std::exchange(moved, {});
    if (dragged != Vector2::Zero || Canvases().IsHeld(gameObject)) {
        // Fingers may report their motion less often than the screen shows frames.
        constexpr float memory = 0.025f;  // seconds over which the speed is averaged
        if (seconds > 0) speed = Vector2::Lerp(speed, dragged / seconds, 1 - std::exp(-seconds / memory));
        return;
    }
    MoveBy({});  // back to the content, if that has become shorter
    if (speed == Vector2::Zero) return;
    speed *= glides ? std::exp(-5 * seconds) : 0;
    if (speed.Length() < 10 || !MoveBy(speed * seconds)) speed = {};
}

}  // namespace engine
