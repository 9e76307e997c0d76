#include "economy/Rewards.h"

#include "economy/ItemAnnouncementEventHandler.h"
#include "economy/SeasonEvents.h"
#include "engine/base/Clock.h"
#include "engine/data/Preferences.h"

namespace game {

bool Rewards::IsNewYearEventHere() {
    const DateTime now = Time().LocalDate();
    return now.Month() == 12 || (now.Month() == 1 && now.Day() < 15);
}

bool Rewards::IsNewYearRewardClaimed(const std::string& id) { return SeasonEvents::IsNewYearRewardClaimed(id); }

bool Rewards::IsBlackFridayHere() {
    const DateTime now = Time().LocalDate();
    return now.Month() == 11 && now.Day() >= 21;
}

bool Rewards::IsMerged(GameObjectType type) {
    return Preferences().GetInt("MergeUnlock_" + std::string(NameOf(type))) == 1;
}

bool Rewards::IsLuckyBoxUnlocked(GameObjectType type) {
    return Preferences().GetInt("StealMode_LuckyBox_" + std::string(NameOf(type))) == 1;
}

bool Rewards::HasAnnouncementEventEnded() {
    using namespace Logic::AnnouncementEvent;
    const ItemAnnouncementEventHandler* event = ItemAnnouncementEventHandler::Instance();
    return event && event->GetEventStatus() == EventStatus::Ended;
}

}  // namespace game
