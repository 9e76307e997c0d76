#include "room_server/PropertyShares.h"

#include <algorithm>

#include "engine/net/Wire.h"

namespace room_server {

PropertyShares::PropertyShares(const Limits& limits)
    : leastCost(limits.propertyBytes / limits.properties), ofGuests(size_t(limits.propertyBytes) / 2) {}

int64_t PropertyShares::Cost(const engine::Value& key, const engine::Value& value) const {
    if (value.IsNothing()) return 0;
    engine::WireWriter written;
    written.Write(key);
    written.Write(value);
    return std::max(leastCost, int64_t(written.bytes.size()));
}

bool PropertyShares::Allows(uint32_t address, const engine::ValueTable& changes) const {
    int64_t more = 0;
    for (auto& [key, value] : changes) more += Cost(key, value);
    for (auto& entry : entries)
        if (entry.address == address && changes.Has(entry.key)) more -= entry.cost;
    return ofGuests.Allows(address, more);
}

void PropertyShares::Note(uint32_t address, const engine::ValueTable& changes) {
    std::erase_if(entries, [&](auto& entry) {
        if (!changes.Has(entry.key)) return false;
        ofGuests.Add(entry.address, -entry.cost);
        return true;
    });
    if (!address) return;
    for (auto& [key, value] : changes) {
        const int64_t cost = Cost(key, value);
        if (cost == 0) continue;
        ofGuests.Add(address, cost);
        entries.push_back({key, address, cost});
    }
}

}  // namespace room_server
