#include "economy/Rewards.h"

#include "economy/events/blackfriday/BlackFridayEventHandler.h"
#include "economy/events/newyear/NYEventHandler.h"
#include "engine/data/Preferences.h"

namespace game {

bool Rewards::IsEventRewardClaimed(const std::string& id) {
    const auto* blackFriday = Logic::BlackFridayEvent::BlackFridayEventHandler::Instance();
    return NYEvent2025::NYEventHandler::IsRewardClaimed(id) || (blackFriday && blackFriday->IsRewardClaimed(id));
}

bool Rewards::IsMerged(GameObjectType type) {
    return Preferences().GetInt("MergeUnlock_" + std::string(NameOf(type))) == 1;
}

bool Rewards::IsLuckyBoxUnlocked(GameObjectType type) {
    return Preferences().GetInt("StealMode_LuckyBox_" + std::string(NameOf(type))) == 1;
}

}  // namespace game
