#pragma once

#include <deque>

#include "engine/base/RandomSource.h"
#include "engine/base/Value.h"

namespace engine {

// A simulated bad line between a player and the servers, in both directions. Only tests set it.
struct LineQuality {
    double delay = 0;   // seconds each way
    double jitter = 0;  // seconds that a packet may take longer
    double loss = 0;    // the share of packets that get lost, 0 to 1
    uint64_t seed = 1;  // the same seed loses the same packets; read when a connection begins
    double upload = 0;  // bytes a second to the servers; 0: any number

    bool IsPerfect() const { return delay <= 0 && jitter <= 0 && loss <= 0 && upload <= 0; }
    double RoundTrip() const { return 2 * delay + jitter; }
    // Seconds after which a reliable packet has surely arrived.
    double Slowest() const { return delay + jitter + (loss > 0 ? mostRepeats * RoundTrip() : 0); }

    static constexpr int mostRepeats = 5;
};

// The packets of one channel that are under way in one direction of a bad line. A lost reliable packet comes a round
// trip later and holds up those behind it; an unreliable one that a later one has overtaken is dropped.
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
