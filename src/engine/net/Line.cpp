#include "engine/net/Line.h"

#include <algorithm>

namespace engine {

void Line::Put(Bytes packet, const LineQuality& quality, double now) {
    double due = now + quality.delay + quality.jitter * random.Value();
    auto isLost = [&] { return random.Value() < quality.loss; };
    if (!reliable) {
        if (isLost()) return;
        while (!packets.empty() && packets.back().due > due) packets.pop_back();
    } else {
        for (int i = 0; i < LineQuality::mostRepeats && isLost(); ++i) due += quality.RoundTrip();
        if (!packets.empty()) due = std::max(due, packets.back().due);
    }
    packets.push_back({std::move(packet), due});
}

Bytes Line::Take() {
    Bytes packet = std::move(packets.front().bytes);
    packets.pop_front();
    return packet;
}

}  // namespace engine
