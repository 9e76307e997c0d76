#include "room_server/PropertyShares.h"

#include <algorithm>

#include "engine/net/Wire.h"

namespace room_server {

using engine::Value;
using engine::ValueList;
using engine::ValueTable;

namespace {

// Number of values within a list or table. Keys never have any inside.
size_t ValuesInside(const Value& value) {
    size_t count = 0;
    if (const auto* list = value.If<ValueList>())
        for (auto& item : *list) count += 1 + ValuesInside(item);
    if (const auto* table = value.If<ValueTable>())
        for (auto& [key, item] : *table) count += 2 + ValuesInside(item);
    return count;
}

}  // namespace

size_t SizeOf(const ValueTable& table) {
    constexpr size_t ofEachInside = 8;
    engine::WireWriter written;
    written.Write(table);
    size_t size = written.bytes.size();
    for (auto& [key, value] : table) size += ofEachInside * ValuesInside(value);
    return size;
}

PropertyShares::PropertyShares(const Limits& limits)
    : leastCost(limits.propertyBytes / limits.properties), ofGuests(size_t(limits.propertyBytes) / 2) {}

int64_t PropertyShares::Cost(const Value& key, const Value& value) const {
    if (value.IsNothing()) return 0;
    return std::max(leastCost, int64_t(SizeOf({{key, value}})));
}

bool PropertyShares::Allows(uint32_t address, const ValueTable& changes) const {
    int64_t more = 0;
    for (auto& [key, value] : changes) more += Cost(key, value);
    for (auto& entry : entries)
        if (entry.address == address && changes.Has(entry.key)) more -= entry.cost;
    return ofGuests.Allows(address, more);
}

void PropertyShares::Note(uint32_t address, const ValueTable& changes) {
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
