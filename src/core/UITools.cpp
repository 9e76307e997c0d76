#include "core/UITools.h"

#include <cmath>

#include "engine/input/Input.h"
#include "engine/math/NumberFormat.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/CanvasSystem.h"

namespace game::PellionCOnline::UI::Tools {

namespace {

// Moves the given sides of a rectangle, counted from its anchors, and leaves the others.
void SetCorners(CanvasRect& rect, std::optional<float> left, std::optional<float> bottom, std::optional<float> right,
                std::optional<float> top) {
    const Vector2 size = rect.SizeDelta();
    Vector2 low = rect.AnchoredPosition() - size * rect.Pivot();
    Vector2 high = low + size;
    if (left) low.x = *left;
    if (bottom) low.y = *bottom;
    if (right) high.x = -*right;
    if (top) high.y = -*top;
    rect.SetSizeDelta(high - low);
    rect.SetAnchoredPosition(low + (high - low) * rect.Pivot());
}

struct Unit {
    double from, divisor;
    const char* pattern;
};
constexpr Unit units[] = {
    {1e19, 1e18, "0.#Qi"}, {1e18, 1e18, "0.##Qi"}, {1e16, 1e15, "0.#Qa"}, {1e15, 1e15, "0.##Qa"},
    {1e13, 1e12, "0.#T"},  {1e12, 1e12, "0.##T"},  {1e10, 1e9, "0.#B"},   {1e9, 1e9, "0.##B"},
    {1e8, 1e6, "0.#M"},    {1e6, 1e6, "0.##M"},    {1e5, 1e3, "0.#K"},    {1e3, 1e3, "0.##K"},
};

}  // namespace

void UITools::SetLeft(CanvasRect& rect, float left) { SetCorners(rect, left, {}, {}, {}); }
void UITools::SetRight(CanvasRect& rect, float right) { SetCorners(rect, {}, {}, right, {}); }
void UITools::SetTop(CanvasRect& rect, float top) { SetCorners(rect, {}, {}, {}, top); }
void UITools::SetBottom(CanvasRect& rect, float bottom) { SetCorners(rect, {}, bottom, {}, {}); }

std::string UITools::ShrinkWorker(int64_t amount) {
    for (const Unit& unit : units)
        if (double(amount) >= unit.from) return FormatNumber(double(amount) / unit.divisor, unit.pattern);
    return FormatNumber(amount, "#,0");
}

std::string UITools::ToTimeFormat(float seconds, bool withoutHours) {
    const int64_t hours = int64_t(seconds / 3600);
    const int64_t minutes = int64_t(seconds / 60) % 60;
    const double rest = std::trunc(std::fmod(double(seconds), 60.0) * 100) / 100;
    const std::string text = FormatNumber(minutes, "00") + ":" + FormatNumber(rest, "00");
    return withoutHours ? text : FormatNumber(hours, "00") + ":" + text;
}

bool UITools::IsPointerOverUI() {
    const auto& touches = Input().Touches();
    return Canvases().TopmostAt(touches.empty() ? Input().MousePosition() : touches.back().position);
}

}  // namespace game::PellionCOnline::UI::Tools
