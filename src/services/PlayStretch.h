#pragma once

#include <optional>

#include "engine/base/Clock.h"

namespace game {

// Measures an uninterrupted stretch of play in real time. Loss of focus, a pause and the end of the game may all end
// the same stretch; it is counted once. Begin starts the next one when the game is back.
class PlayStretch {
public:
    void Begin() {
        if (!began) began = Time().RealNow();
    }
    bool IsRunning() const { return began.has_value(); }
    double Seconds() const { return began ? Time().RealNow() - *began : 0; }
    double End() {  // returns its length in seconds
        const double seconds = Seconds();
        began.reset();
        return seconds;
    }

private:
    std::optional<double> began;
};

}  // namespace game
