#pragma once

#include <functional>

#include "engine/base/World.h"

namespace engine {

// Limits how much of the passed time the game makes up for in one frame. After a long stall the game goes on slowly
// rather than in one great leap. Where the physics steps take longer than the time that they simulate, the game runs
// slower: more steps would only make the next frame later still.
class Pace : public WorldModule {
public:
    // Returns the real time in seconds, which also goes on within a frame. When empty, all steps count as quick, so
    // that a run repeats exactly.
    std::function<double()> stopwatch;

    double MadeUp(double realSeconds, const Clock& clock) const;
    void BeginSteps() { began = stopwatch ? stopwatch() : 0; }
    void EndSteps(double gameSeconds, const Clock& clock);

private:
    double began = 0;
    double lost = 0;  // real seconds that the physics steps of the last frame took, if they were too slow; otherwise 0
};

}  // namespace engine
