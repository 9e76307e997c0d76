#include "economy/events/newyear/NYPersistentDataService.h"

#include <algorithm>

namespace game::NYEvent2025 {

NYPersistentDataService::NYPersistentDataService(std::unique_ptr<IPersistentDataService> dataService)
    : _dataService(std::move(dataService)) {
    bool newFile;
    _data = _dataService->LoadData<NYEventPersistentData>(PersistentDataPath::NYEventDataPath, newFile);
    _data.ConfirmedRewards = std::max(_data.ConfirmedRewards, 0);
}

void NYPersistentDataService::AddConfirmedRewards() {
    ++_data.ConfirmedRewards;
    Save();
}

void NYPersistentDataService::AddWatchedRV() {
    ++_data.CurrentRVWatched;
    Save();
}

void NYPersistentDataService::ResetWatchedRV() {
    _data.CurrentRVWatched = 0;
    Save();
}

}  // namespace game::NYEvent2025
