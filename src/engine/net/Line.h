#pragma once

#include <deque>

#include "engine/base/RandomSource.h"
#include "engine/base/Value.h"

namespace engine {

// How much worse than the machine's own a player's line to the servers is, in both directions. Tests set it.
struct LineQuality {
    double delay = 0;   // seconds each way
    double jitter = 0;  // seconds that a packet may take longer
    double loss = 0;    // the share of packets that get lost, 0 to 1
    uint64_t seed = 1;  // the same one loses the same packets; read when a connection begins

    bool IsPerfect() const { return delay <= 0 && jitter <= 0 && loss <= 0; }
    double RoundTrip() const { return 2 * delay + jitter; }
    // What is reliable surely arrives within this time.
    double Slowest() const { return delay + jitter + (loss > 0 ? mostRepeats * RoundTrip() : 0); }

    static constexpr int mostRepeats = 5;
};

// The packets of one channel that are under way in one direction of a bad line. A reliable one that is lost comes a
// round trip later, and holds up those behind it; an unreliable one that another overtook is thrown away.
class Line {
public:
    Line(bool reliable, uint64_t seed) : reliable(reliable), random(seed) {}

    void Put(Bytes packet, const LineQuality& quality, double now);
    bool IsEmpty() const { return packets.empty(); }
    bool HasArrived(double now) const { return !packets.empty() && packets.front().due <= now + 1e-9; }
    Bytes Take();  // the next one

private:
    struct Packet {
        Bytes bytes;
        double due;
    };
    const bool reliable;
    RandomSource random;
    std::deque<Packet> packets;
};

}  // namespace engine
