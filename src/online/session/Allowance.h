#pragma once

#include <algorithm>
#include <map>

#include "engine/base/Clock.h"

namespace game {

// Limits how often other players can make this device do something, counted for each player, or for each thing, by its
// number. The limits are so high that honest games never reach them.
class Allowance {
public:
    // After a pause `atOnce` requests are granted in a row, later ones `perSecond`.
    Allowance(double perSecond, double atOnce) : pause(1 / perSecond), saved(atOnce / perSecond) {}

    // Answers whether one more request is granted, and counts it if so.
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
