#pragma once

#include <concepts>
#include <cstdint>
#include <string>

#include "engine/math/MathHelpers.h"

namespace engine {
class CanvasRect;
}

namespace game::PellionCOnline::UI::Tools {

// Places rectangles that stretch with their parents, and writes amounts and times as texts.
class UITools {
public:
    // Set the distance to one side of the parent; the other sides stay.
    static void SetLeft(engine::CanvasRect& rect, float left);
    static void SetRight(engine::CanvasRect& rect, float right);
    static void SetTop(engine::CanvasRect& rect, float top);
    static void SetBottom(engine::CanvasRect& rect, float bottom);

    // Writes amounts as "999", "1.5K", "2.5M". Fractions are rounded first.
    template <std::integral T> static std::string ToMoneyFormat(T amount) { return ShrinkWorker(int64_t(amount)); }
    template <std::floating_point T> static std::string ToMoneyFormat(T amount) {
        return ShrinkWorker(int64_t(engine::Math::Round(double(amount))));
    }
    static std::string ShrinkWorker(int64_t amount);

    // Writes "01:02:03", or "02:03" without hours. Hours may go beyond 24.
    static std::string ToTimeFormat(float seconds, bool withoutHours = false);

    static bool IsPointerOverUI();
};

}  // namespace game::PellionCOnline::UI::Tools
