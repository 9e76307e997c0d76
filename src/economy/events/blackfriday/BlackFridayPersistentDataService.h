#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/JSONDataService.h"

namespace game::Logic::BlackFridayEvent {

struct BlackFridayPersistentData {
    std::vector<std::string> ClaimedRewards;  // their ids, each once, the oldest first

    RECORD_FIELDS(ClaimedRewards)
};

// Which rewards the player has claimed.
class BlackFridayPersistentDataService {
public:
    static constexpr std::string_view DataPath = "/BlackFridayEventData2025.json";

    explicit BlackFridayPersistentDataService(std::unique_ptr<IPersistentDataService> dataService);

    bool IsRewardClaimed(std::string_view id) const;
    void AddClaimedReward(const std::string& id);
    void SaveData() { _dataService->SaveData(DataPath, _data); }
    void DeleteSavedData() { _dataService->DeleteSavedData(DataPath); }

private:
    std::unique_ptr<IPersistentDataService> _dataService;
    BlackFridayPersistentData _data;
};

}  // namespace game::Logic::BlackFridayEvent
