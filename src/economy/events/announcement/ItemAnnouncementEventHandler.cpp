#include "economy/events/announcement/ItemAnnouncementEventHandler.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/data/Resources.h"

namespace game::Logic::AnnouncementEvent {

const ItemAnnouncementConfig& ItemAnnouncementConfig::Instance() {
    static const ItemAnnouncementConfig none;
    const auto config = Resources().Load<ItemAnnouncementConfig>("Configs/ItemAnnouncements");  // Resources keeps it
    return config ? *config : none;
}

const ItemAnnouncementConfig::ItemAnnouncementData* ItemAnnouncementConfig::GetData(std::string_view id) const {
    const auto found = std::ranges::find(ItemsAnnouncementData, id, &ItemAnnouncementData::Id);
    return found == ItemsAnnouncementData.end() ? nullptr : &*found;
}

static DateTime Moment(const Common::Date& date) {
    return DateTime::FromParts(date.Year, date.Month, date.Day, date.Hour, date.Minute);
}

void ItemAnnouncementEventHandler::AwakeSingleton() {
    const auto* current = Config().GetData(Config().current);
    if (!current) return Destroy(gameObject);
    StartDate = Moment(current->StartDate);
    EndDate = Moment(current->EndDate);
    useLocalTime = Config().useLocalTime;
    _ended = GetEventStatus() == EventStatus::Ended;
    _lastCheckTime = Time().RealNow();
}

void ItemAnnouncementEventHandler::Update() {
    if (_ended || Time().RealNow() - _lastCheckTime <= _checkInterval) return;
    _lastCheckTime = Time().RealNow();
    if (GetEventStatus() != EventStatus::Ended) return;
    _ended = true;
    OnEventEnd->Raise();
}

bool ItemAnnouncementEventHandler::HasEnded() {
    return Instance() && Instance()->GetEventStatus() == EventStatus::Ended;
}

}  // namespace game::Logic::AnnouncementEvent
