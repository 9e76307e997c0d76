#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/JSONDataService.h"
#include "core/StoredRecord.h"

namespace game::Logic::BlackFridayEvent {

struct BlackFridayPersistentData {
    std::vector<std::string> ClaimedRewards;  // ids of the rewards, each once, the oldest first

    RECORD_FIELDS(ClaimedRewards)
};

// Stores which rewards the player has claimed.
class BlackFridayPersistentDataService {
public:
    static constexpr std::string_view DataPath = "/BlackFridayEventData2025.json";

    explicit BlackFridayPersistentDataService(std::unique_ptr<IPersistentDataService> dataService)
        : _data(std::move(dataService), DataPath) {}

    bool IsRewardClaimed(std::string_view id) const;
    void AddClaimedReward(const std::string& id);
    void DeleteSavedData() { _data.DeleteFile(); }

private:
    StoredRecord<BlackFridayPersistentData> _data;
};

}  // namespace game::Logic::BlackFridayEvent
