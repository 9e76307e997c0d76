#pragma once

#include <cstddef>
#include <cstdint>
#include <mutex>
#include <unordered_map>

namespace room_server {

// Something limited that many addresses draw on. Each may take a quarter of what the others leave: one alone has much,
// and however many are greedy, there is something left for whoever comes next.
//
// It is counted by address, since a player who enters again has a new number. Any thread may call.
class FairShare {
public:
    explicit FairShare(size_t total) : total(total) {}

    bool Allows(uint32_t address, int64_t more) const;
    // Takes it in any case; less than nothing gives back.
    void Add(uint32_t address, int64_t amount);
    size_t Taken() const;

private:
    mutable std::mutex mutex;
    const size_t total;
    size_t taken = 0;
    std::unordered_map<uint32_t, size_t> takenBy;
};

}  // namespace room_server
