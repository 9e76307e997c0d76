#pragma once

#include <cstddef>
#include <cstdint>
#include <mutex>
#include <unordered_map>

namespace room_server {

// Divides a limited amount, such as memory, among addresses. Each address may take a part of what the others have left
// over; the part is a quarter unless `parts` says otherwise. So a single address can have much, and there is always
// something left for the next one.
//
// Counts addresses instead of players, since a player who enters again gets a new number. Safe to call from any thread.
class FairShare {
public:
    explicit FairShare(size_t total, size_t parts = 4) : total(total), parts(parts) {}

    bool Allows(uint32_t address, int64_t more) const;
    // Counts the amount in any case, and answers whether it was allowed. A negative amount gives something back.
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
