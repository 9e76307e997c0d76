#include "economy/SeasonEvents.h"

#include <algorithm>
#include <vector>

#include "core/JSONDataService.h"
#include "engine/base/Clock.h"

namespace game {

namespace {

struct NYEventData {
    std::vector<std::string> ClaimedRewardsId;

    RECORD_FIELDS(ClaimedRewardsId)
};

}  // namespace

bool SeasonEvents::IsNewYearRewardClaimed(const std::string& reward) {
    bool newFile;
    const auto data = JSONDataService().LoadData<NYEventData>(PersistentDataPath::NYEventDataPath, newFile);
    return std::ranges::count(data.ClaimedRewardsId, reward) > 0;
}

bool SeasonEvents::HasNewYear2026Ended() { return Time().LocalDate() >= DateTime::FromParts(2026, 1, 15); }

}  // namespace game
