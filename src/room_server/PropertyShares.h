#pragma once

#include <vector>

#include "engine/base/Value.h"
#include "room_server/FairShare.h"
#include "room_server/Limits.h"

namespace room_server {

// Who wrote which property of a room. Guests together get half of the table, shared out by address, so that there is
// always space for the host, also after they left.
class PropertyShares {
public:
    explicit PropertyShares(const Limits& limits);

    // Whether there is space for what a guest wants to write.
    bool Allows(uint32_t address, const engine::ValueTable& changes) const;
    // Notes what was written: by a guest, or by somebody whose part of the table nobody fills, with an address of 0.
    void Note(uint32_t address, const engine::ValueTable& changes);

private:
    struct Entry {
        engine::Value key;
        uint32_t address;
        int64_t cost;
    };
    int64_t Cost(const engine::Value& key, const engine::Value& value) const;

    const int64_t leastCost;  // bytes that an entry counts for, as their number is limited too
    FairShare ofGuests;
    std::vector<Entry> entries;  // written by guests
};

}  // namespace room_server
