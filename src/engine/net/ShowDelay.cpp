#include "engine/net/ShowDelay.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

static constexpr double silence = 0.5;  // seconds beyond the usual delay; longer ones count as a pause

void ShowDelay::Hear(double before, double now) {
    constexpr double fading = 0.01;  // seconds by which the delay falls in each second
    const double needed = now - before;
    // One message raises the delay by a tenth of a second at most, and so do several that come at once. After a pause
    // it is less: only if pauses repeat, the line is the cause.
    const double most = needed > usual + silence ? 0.01 : 0.1, since = std::min(now - heardAt, most);
    // The first messages may have waited until this device was ready for them.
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
    constexpr double haste = 0.2;  // part by which copies may be shown faster or slower than they moved
    const double step = haste * std::min(now - std::exchange(shownAt, now), 0.1), off = usual - delay;
    delay += std::abs(off) > silence ? off : std::clamp(off, -step, step);
    return now - delay;
}

}  // namespace engine
