#pragma once

#include <algorithm>
#include <map>

#include "engine/base/Clock.h"

namespace game {

// How often this device does something that others ask for: for each player, or with each thing, by its number.
// Whatever honest games ask for passes; who asks all the time is not heard all the time.
class Allowance {
public:
    Allowance(double perSecond, double atOnce) : pause(1 / perSecond), saved(atOnce / perSecond) {}

    // Answers whether it is done once more, and counts it then.
    bool Take(int number) {
        const double now = Time().RealNow();
        double& paid = paidUntil[number];
        if (std::max(paid, now) + pause > now + saved) return false;
        paid = std::max(paid, now) + pause;
        return true;
    }

private:
    const double pause, saved;  // seconds
    std::map<int, double> paidUntil;
};

}  // namespace game
