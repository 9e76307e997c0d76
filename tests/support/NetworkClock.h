#pragma once

#include <enet/enet.h>

#include "engine/net/Endpoint.h"

// Stops the clock of the network layer for as long as this exists: only the test moves it on. Otherwise a busy machine,
// on which the test has to wait for its turn, would make packets late.
class NetworkClock {
public:
    NetworkClock() { Stop(true); }
    ~NetworkClock() { Stop(false); }
    NetworkClock(const NetworkClock&) = delete;

    void Add(double milliseconds) { enet_time_set(enet_uint32(time += milliseconds)); }

private:
    void Stop(bool on) {
        time = enet_time_get();
        engine::networkClockStands = on;
        Add(0);
    }
    double time = 0;  // milliseconds
};
