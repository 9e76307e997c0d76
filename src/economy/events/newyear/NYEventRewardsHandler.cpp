#include "economy/events/newyear/NYEventRewardsHandler.h"

#include <algorithm>

#include "core/Format.h"
#include "economy/CoinsManager.h"

namespace game::NYEvent2025 {

NYEventRewardsHandler::NYEventRewardsHandler(const NYEventConfig& config, Consumable& snowballs,
                                             NYPersistentDataService& data)
    : _config(config), _snowballs(snowballs), _data(data) {
    UpdateClaimedRewards();
}

// Takes at most as many rewards as the track has: it may have become shorter since the player claimed them.
void NYEventRewardsHandler::UpdateClaimedRewards() {
    _claimedRewardsId.clear();
    const size_t count = std::min(size_t(std::max(_data.Data().ConfirmedRewards, 0)), _config.EventRewardsData.size());
    for (size_t i = 0; i < count; ++i) _claimedRewardsId.push_back(_config.EventRewardsData[i].RewardId);
}

bool NYEventRewardsHandler::CanClaimReward(int index) const {
    const NYEventRewardData& reward = GetRewardData(index);
    switch (reward.RewardCostType) {
        case NYRewardCostType::Free:
        case NYRewardCostType::Premium_RV: return true;
        case NYRewardCostType::Snowballs: return _snowballs.Count >= float(reward.RewardCost);
        case NYRewardCostType::RV: return _data.Data().CurrentRVWatched >= reward.RewardCost;
        default: return false;
    }
}

void NYEventRewardsHandler::GetReward(int index) {
    const NYEventRewardData& reward = GetRewardData(index);
    const auto confirm = [&] { return _data.ConfirmReward(index); };
    const auto pay = [&] {
        const bool costsSnowballs = reward.RewardCostType == NYRewardCostType::Snowballs;
        return costsSnowballs ? _snowballs.Pay(float(reward.RewardCost), confirm) : confirm();
    };
    if (reward.RewardType == NYRewardType::Gold)
        CoinsManager::GiveOnce(_goldReward, pay);
    else
        pay();
    _snowballs.Update();
    UpdateClaimedRewards();
}

std::string NYEventRewardsHandler::GetRVCountText(int index) const {
    return Format("{0}/{1}", _data.Data().CurrentRVWatched, GetRewardData(index).RewardCost);
}

}  // namespace game::NYEvent2025
