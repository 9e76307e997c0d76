#include "economy/events/newyear/NYPersistentDataService.h"

#include <algorithm>

namespace game::NYEvent2025 {

Storing NYPersistentDataService::ConfirmReward(int index) {
    return _data.Try([=](NYEventPersistentData& data) {
        if (std::max(data.ConfirmedRewards, 0) != index) return false;
        data = {.ConfirmedRewards = index + 1, .CurrentRVWatched = 0};
        return true;
    });
}

void NYPersistentDataService::AddWatchedRV() {
    _data.Change([](NYEventPersistentData& data) { ++data.CurrentRVWatched; });
}

}  // namespace game::NYEvent2025
