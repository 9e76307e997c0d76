#include "economy/Rewards.h"

#include <algorithm>
#include <vector>

#include "core/JSONDataService.h"
#include "economy/ItemAnnouncementEventHandler.h"
#include "economy/SeasonEvents.h"
#include "engine/base/Clock.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"

namespace game {

namespace {

struct DailyRewards {
    std::vector<std::string> dailyRewards;

    RECORD_FIELDS(dailyRewards)
};

struct ShopPersistentData {
    std::vector<std::string> PurchasedItems;

    RECORD_FIELDS(PurchasedItems)
};

}  // namespace

bool Rewards::IsDailyRewardClaimed(const std::string& id) {
    const auto text = Files::Read(Files::Root() / "DailyRewards");
    const auto claimed = text ? PlainJson::Read<DailyRewards>(*text) : std::nullopt;
    return claimed && std::ranges::count(claimed->dailyRewards, id) > 0;
}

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

bool Rewards::IsPurchased(const std::string& id) {
    bool newFile;
    const auto shop = JSONDataService().LoadData<ShopPersistentData>("/ShopPersistentData.json", newFile);
    return std::ranges::count(shop.PurchasedItems, id) > 0;
}

bool Rewards::HasAnnouncementEventEnded() {
    using namespace Logic::AnnouncementEvent;
    const ItemAnnouncementEventHandler* event = ItemAnnouncementEventHandler::Instance();
    return event && event->GetEventStatus() == EventStatus::Ended;
}

}  // namespace game
