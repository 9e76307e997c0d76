#pragma once

#include <string>
#include <vector>

#include "economy/Consumable.h"
#include "economy/events/newyear/NYEventConfig.h"
#include "economy/events/newyear/NYPersistentDataService.h"

namespace game::NYEvent2025 {

// The reward track of the snowball event: what each reward costs, and which ones the player has. `index` is the place
// on the track, from 0.
class NYEventRewardsHandler {
public:
    NYEventRewardsHandler(const NYEventConfig& config, Consumable& snowballs, NYPersistentDataService& data);

    const std::vector<std::string>& ClaimedRewardsId() const { return _claimedRewardsId; }
    int GetClaimedRewardsCount() const { return int(_claimedRewardsId.size()); }
    void AddWatchedRV() { _data.AddWatchedRV(); }
    // Ads that the player has watched for the next reward.
    int WatchedRV() const { return _data.Data().CurrentRVWatched; }
    bool CanClaimReward(int index) const;
    void GetReward(int index);                    // the caller must make sure that it is the next reward
    std::string GetRVCountText(int index) const;  // "1/3"
    const NYEventRewardData& GetRewardData(int index) const { return _config.EventRewardsData.at(size_t(index)); }

private:
    void UpdateClaimedRewards();

    const NYEventConfig& _config;
    Consumable& _snowballs;
    NYPersistentDataService& _data;
    int _goldReward = 100;  // coins
    std::vector<std::string> _claimedRewardsId;
};

}  // namespace game::NYEvent2025
