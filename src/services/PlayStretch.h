#pragma once

#include <optional>

#include "engine/base/Clock.h"

namespace game {

// A stretch of play in real time. Losing the focus, a pause and the end of the game may all end it: it counts once, and
// the next one begins when the game is back.
class PlayStretch {
public:
    void Begin() {
        if (!began) began = Time().RealNow();
    }
    bool IsRunning() const { return began.has_value(); }
    double Seconds() const { return began ? Time().RealNow() - *began : 0; }
    double End() {  // answers how long it was
        const double seconds = Seconds();
        began.reset();
        return seconds;
    }

private:
    std::optional<double> began;
};

}  // namespace game
