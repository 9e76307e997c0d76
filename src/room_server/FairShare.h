#pragma once

#include <cstddef>
#include <cstdint>
#include <mutex>
#include <unordered_map>

namespace room_server {

// Something limited that many addresses draw on. Each may take a part of what the others leave, a quarter as a rule:
// one alone has much, and however many are greedy, there is something left for whoever comes next.
//
// It is counted by address, since a player who enters again has a new number. Any thread may call.
class FairShare {
public:
    explicit FairShare(size_t total, size_t parts = 4) : total(total), parts(parts) {}

    bool Allows(uint32_t address, int64_t more) const;
    // Takes it in any case; less than nothing gives back. Answers whether it was allowed.
    bool Add(uint32_t address, int64_t amount);
    size_t Taken() const;
    size_t TakenBy(uint32_t address) const;
    void Clear();

private:
    bool Fits(size_t own, int64_t more) const;

    mutable std::mutex mutex;
    const size_t total, parts;
    size_t taken = 0;
    std::unordered_map<uint32_t, size_t> takenBy;
};

}  // namespace room_server
