#pragma once

#include <memory>

#include "core/JSONDataService.h"
#include "core/StoredRecord.h"

namespace game::NYEvent2025 {

struct NYEventPersistentData {
    int ConfirmedRewards = 0;  // always the first ones of the track
    int CurrentRVWatched = 0;  // ads since the last of them

    RECORD_FIELDS(ConfirmedRewards, CurrentRVWatched)
};

// How far the player is on the reward track. Each change is stored at once.
class NYPersistentDataService {
public:
    explicit NYPersistentDataService(std::unique_ptr<IPersistentDataService> dataService)
        : _data(std::move(dataService), PersistentDataPath::NYEventDataPath) {}

    const NYEventPersistentData& Data() const { return *_data; }
    // The next reward, by its place from 0, unless another game of this player has claimed it.
    Storing ConfirmReward(int index);
    void AddWatchedRV();
    void DeleteSavedData() { _data.DeleteFile(); }
    bool IsMapOpened() const { return Data().ConfirmedRewards > 0; }

private:
    StoredRecord<NYEventPersistentData> _data;
};

}  // namespace game::NYEvent2025
