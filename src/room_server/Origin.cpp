#include "room_server/Origin.h"

#include <algorithm>
#include <cmath>

namespace room_server {

namespace {

constexpr double firstWait = 0.1, longestWait = 300;  // seconds
constexpr double forgivenAfter = 600;                 // seconds after which one failure is forgiven

}  // namespace

void Budget::Refill(double now, double perSecond, double most) {
    left = filledAt < 0 ? most : std::min(most, left + (now - filledAt) * perSecond);
    filledAt = now;
}

void Origin::Fail(double now) {
    failures = std::max(0, failures - int((now - failedAt) / forgivenAfter)) + 1;
    failedAt = now;
}

double Origin::MustWait(double now) const {
    if (failures == 0) return 0;
    return std::max(0.0, failedAt + std::min(longestWait, std::ldexp(firstWait, std::min(failures, 30) - 1)) - now);
}

bool Origin::IsForgotten(double now) const {
    return connections == 0 && turns.empty() && !isAsking && !isToCount && now > usedAt + 60 &&
           now > failedAt + failures * forgivenAfter;
}

}  // namespace room_server
