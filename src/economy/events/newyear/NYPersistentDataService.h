#pragma once

#include <memory>

#include "core/JSONDataService.h"

namespace game::NYEvent2025 {

struct NYEventPersistentData {
    int ConfirmedRewards = 0;  // always the first ones of the track
    int CurrentRVWatched = 0;  // ads since the last of them

    RECORD_FIELDS(ConfirmedRewards, CurrentRVWatched)
};

// How far the player is on the reward track. Each change is stored at once.
class NYPersistentDataService {
public:
    explicit NYPersistentDataService(std::unique_ptr<IPersistentDataService> dataService);

    const NYEventPersistentData& Data() const { return _data; }
    void AddConfirmedRewards();
    void AddWatchedRV();
    void ResetWatchedRV();
    void DeleteSavedData() { _dataService->DeleteSavedData(PersistentDataPath::NYEventDataPath); }
    bool IsMapOpened() const { return _data.ConfirmedRewards > 0; }

private:
    void Save() { _dataService->SaveData(PersistentDataPath::NYEventDataPath, _data); }

    std::unique_ptr<IPersistentDataService> _dataService;
    NYEventPersistentData _data;
};

}  // namespace game::NYEvent2025
