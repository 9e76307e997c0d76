#include "economy/events/blackfriday/BlackFridayEventHandler.h"

#include <algorithm>

#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"

namespace game::Logic::BlackFridayEvent {

const BlackFridayConfig& BlackFridayConfig::Instance() {
    static const BlackFridayConfig none;
    const auto config = Resources().Load<BlackFridayConfig>("Configs/BlackFriday");  // Resources keeps it
    return config ? *config : none;
}

bool BlackFridayPersistentDataService::IsRewardClaimed(std::string_view id) const {
    return std::ranges::count(_data->ClaimedRewards, id) > 0;
}

void BlackFridayPersistentDataService::AddClaimedReward(const std::string& id) {
    if (IsRewardClaimed(id)) return;
    _data.Change([=](BlackFridayPersistentData& data) {
        if (std::ranges::count(data.ClaimedRewards, id) == 0) data.ClaimedRewards.push_back(id);
    });
}

void BlackFridayEventHandler::AwakeSingleton() {
    _savedDataService = std::make_unique<BlackFridayPersistentDataService>(std::make_unique<JSONDataService>());
    PlayTime = float(Preferences().GetInt(PlaytimeKey));
}

bool BlackFridayEventHandler::IsRewardClaimed(std::string_view id) const {
    const bool isKnown =
        std::ranges::count(Config().RewardsData, id, &BlackFridayConfig::BlackFridayRewardData::Id) > 0;
    return isKnown && _savedDataService->IsRewardClaimed(id);
}

bool BlackFridayEventHandler::HasUnclaimedRewards() const {
    return std::ranges::any_of(Config().RewardsData, [&](const auto& reward) { return !IsRewardClaimed(reward.Id); });
}

}  // namespace game::Logic::BlackFridayEvent
