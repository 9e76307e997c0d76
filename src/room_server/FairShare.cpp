#include "room_server/FairShare.h"

namespace room_server {

bool FairShare::Allows(uint32_t address, int64_t more) const {
    if (more <= 0) return true;
    std::lock_guard lock(mutex);
    const auto entry = takenBy.find(address);
    const size_t own = entry != takenBy.end() ? entry->second : 0, byOthers = taken - own;
    return byOthers < total && own + size_t(more) <= (total - byOthers) / 4;
}

void FairShare::Add(uint32_t address, int64_t amount) {
    std::lock_guard lock(mutex);
    const auto entry = takenBy.try_emplace(address).first;
    entry->second += size_t(amount);
    taken += size_t(amount);
    if (entry->second == 0) takenBy.erase(entry);
}

size_t FairShare::Taken() const {
    std::lock_guard lock(mutex);
    return taken;
}

}  // namespace room_server
