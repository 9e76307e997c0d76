#pragma once

#include <memory>

#include "core/JSONDataService.h"
#include "core/StoredRecord.h"

namespace game::NYEvent2025 {

struct NYEventPersistentData {
    int ConfirmedRewards = 0;  // number of claimed rewards, which are always the first ones of the track
    int CurrentRVWatched = 0;  // ads watched since the last reward

    RECORD_FIELDS(ConfirmedRewards, CurrentRVWatched)
};

// Stores how far the player is on the reward track. Each change is stored at once.
class NYPersistentDataService {
public:
    explicit NYPersistentDataService(std::unique_ptr<IPersistentDataService> dataService)
        : _data(std::move(dataService), PersistentDataPath::NYEventDataPath) {}

    const NYEventPersistentData& Data() const { return *_data; }
    // Stores that the player has the next reward, whose place is `index`. Does nothing if another running game of this
    // player has claimed it.
    Storing ConfirmReward(int index);
    void AddWatchedRV();
    void DeleteSavedData() { _data.DeleteFile(); }
    bool IsMapOpened() const { return Data().ConfirmedRewards > 0; }

private:
    StoredRecord<NYEventPersistentData> _data;
};

}  // namespace game::NYEvent2025
