#include "engine/net/ShowDelay.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

static constexpr double silence = 0.5;  // seconds beyond what is usual

void ShowDelay::Hear(double before, double now) {
    constexpr double fading = 0.01;  // a second
    const double needed = now - before;
    // So many seconds one word changes it, and all that come at once. Only when silence follows silence is it the line.
    const double most = needed > usual + silence ? 0.01 : 0.1, since = std::min(now - heardAt, most);
    // The first words may have waited until this device was ready for them.
    constexpr int first = 10;
    if (words == 0)
        usual = delay = needed;
    else if (needed > usual)
        usual = std::min(needed, usual + since);
    else
        usual = words < first ? needed : std::max(needed, usual - fading * since);
    words = std::min(words + 1, first);
    heardAt = now;
}

void ShowDelay::GoOnFrom(double time, double now) {
    if (now - time < usual + silence) delay = std::max(delay, now - time);
}

double ShowDelay::Shown(double now) {
    constexpr double haste = 0.2;  // how much faster or slower than it was everything may be shown
    const double step = haste * std::min(now - std::exchange(shownAt, now), 0.1), off = usual - delay;
    delay += std::abs(off) > silence ? off : std::clamp(off, -step, step);
    return now - delay;
}

}  // namespace engine
