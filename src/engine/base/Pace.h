#pragma once

#include <functional>

#include "engine/base/World.h"

namespace engine {

// How much of the real time the game makes up for in a frame. After a long stall it goes on slowly rather than in one
// great leap. And where the physics steps themselves take longer than the time that they stand for, it runs slower:
// more of them would only make the next frame later still.
class Pace : public WorldModule {
public:
    // Real seconds, as they pass while a frame is worked out. Without it, all steps count as quick, so that a run
    // repeats exactly.
    std::function<double()> stopwatch;

    double MadeUp(double realSeconds, const Clock& clock) const;
    void BeginSteps() { began = stopwatch ? stopwatch() : 0; }
    void EndSteps(double gameSeconds, const Clock& clock);

private:
    double began = 0;
    double lost = 0;  // real seconds, to slow steps of the last frame
};

}  // namespace engine
