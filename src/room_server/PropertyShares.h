#pragma once

#include <vector>

#include "engine/base/Value.h"
#include "room_server/FairShare.h"
#include "room_server/Limits.h"

namespace room_server {

// Returns the bytes that properties count for the limits: the bytes as sent, and 8 more for each value in their lists
// and tables. An empty value is sent as one byte, but takes forty times as much memory.
size_t SizeOf(const engine::ValueTable& table);

// Counts how much of a room's properties each address has written. Guests together may fill half of the table, in fair
// shares, so that the host always has space, also for what they leave behind.
class PropertyShares {
public:
    explicit PropertyShares(const Limits& limits);

    // Whether a guest has space left for these changes.
    bool Allows(uint32_t address, const engine::ValueTable& changes) const;
    // Counts changes that were made. Those of the host have the address 0: they take nothing from the guests' half.
    void Note(uint32_t address, const engine::ValueTable& changes);

private:
    struct Entry {
        engine::Value key;
        uint32_t address;
        int64_t cost;
    };
    int64_t Cost(const engine::Value& key, const engine::Value& value) const;

    const int64_t leastCost;  // bytes that the smallest entry counts for: the number of entries is limited, too
    FairShare ofGuests;
    std::vector<Entry> entries;  // written by guests
};

}  // namespace room_server
