#include "engine/base/Pace.h"

#include <algorithm>

namespace engine {

double Pace::MadeUp(double realSeconds, const Clock& clock) const {
    constexpr double longest = 1.0 / 3;
    const double oneStep = clock.Scale() > 0 ? double(clock.PhysicsStep()) / clock.Scale() : 0;
    return std::min({realSeconds, std::max(realSeconds - lost, oneStep), longest});
}

void Pace::EndSteps(double gameSeconds, const Clock& clock) {
    const double took = stopwatch ? stopwatch() - began : 0;
    if (gameSeconds > 0) lost = took * clock.Scale() > gameSeconds ? took : 0;
}

}  // namespace engine
