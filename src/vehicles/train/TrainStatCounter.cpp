#include "vehicles/train/TrainStatCounter.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"

namespace ZiraVidod {

void TrainStatCounter::Meter(float targetValue) {
    if (stripeStates.empty()) return;
    std::string digits = std::to_string(std::max(int(std::floor(targetValue)), 0));
    digits.insert(0, counterStripes.size() - std::min(digits.size(), counterStripes.size()), '0');
    for (size_t i = 0; i < counterStripes.size(); ++i) {
        if (!counterStripes[i]) continue;
        CanvasRect& strip = *counterStripes[i];
        const float target = float(FindCell(i, digits)) * cellHeight;
        const Vector2 place = strip.AnchoredPosition();
        strip.SetAnchoredPosition({place.x, Math::Lerp(place.y, target, Time().Delta() * speedCount)});
    }
}

// Returns the cell that a strip rolls to. After a 9 it rolls on to the second 0 and then jumps to the first one, which
// looks the same; when counting down it is the other way round.
int TrainStatCounter::FindCell(size_t strip, const std::string& digits) {
    StripeState& state = stripeStates[strip];
    const bool leads = digits.find_first_not_of('0') >= strip;
    if (digits[strip] != '0' || leads) {
        state = {};
        return digits[strip] - '0';
    }
    const int rollsTo = isReverse ? 0 : 10, jumpsTo = isReverse ? 10 : 0;
    if (!std::exchange(state.animatedToTen, true)) return rollsTo;
    if (state.snapped) return jumpsTo;
    CanvasRect& rect = *counterStripes[strip];
    const Vector2 place = rect.AnchoredPosition();
    if (std::abs(place.y - float(rollsTo) * cellHeight) >= 0.01f) return rollsTo;
    rect.SetAnchoredPosition({place.x, float(jumpsTo) * cellHeight});
    state.snapped = true;
    return jumpsTo;
}

}  // namespace ZiraVidod
