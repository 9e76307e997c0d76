#include "room_server/FairShare.h"

namespace room_server {

bool FairShare::Allows(uint32_t address, int64_t more) const {
    std::lock_guard lock(mutex);
    const auto entry = takenBy.find(address);
    return Fits(entry != takenBy.end() ? entry->second : 0, more);
}

bool FairShare::Fits(size_t own, int64_t more) const {
    const size_t byOthers = taken - own;
    return more <= 0 || (byOthers < total && own + size_t(more) <= (total - byOthers) / parts);
}

bool FairShare::Add(uint32_t address, int64_t amount) {
    std::lock_guard lock(mutex);
    const auto entry = takenBy.try_emplace(address).first;
    const bool fits = Fits(entry->second, amount);
    entry->second += size_t(amount);
    taken += size_t(amount);
    if (entry->second == 0) takenBy.erase(entry);
    return fits;
}

size_t FairShare::Taken() const {
    std::lock_guard lock(mutex);
    return taken;
}

size_t FairShare::TakenBy(uint32_t address) const {
    std::lock_guard lock(mutex);
    const auto entry = takenBy.find(address);
    return entry != takenBy.end() ? entry->second : 0;
}

void FairShare::Clear() {
    std::lock_guard lock(mutex);
    taken = 0;
    takenBy.clear();
}

}  // namespace room_server
