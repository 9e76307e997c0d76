#include "economy/events/newyear/NYEventHandler.h"

#include <algorithm>
#include <charconv>

#include "core/RemoteConfig.h"

namespace game::NYEvent2025 {

static int WholeNumber(const std::string& text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? number : 0;
}

void NYEventHandler::AwakeSingleton() {
    const NYEventConfig& config = NYEventConfig::Instance();
    _eventDurationDays = config.EventDurationInDays;
    persistentDataService = std::make_unique<NYPersistentDataService>(std::make_unique<JSONDataService>());
    rewards = std::make_unique<NYEventRewardsHandler>(config, Snowballs, *persistentDataService);
    airdrops = std::make_unique<AirdropsHandler>(config, *this);
    EventTimer.OnTimerFinished.Add(*this, &NYEventHandler::Finish);
    Activate();
    Platform().remoteSettings.OnUpdated.Add(*this, &NYEventHandler::Activate);
}

void NYEventHandler::Activate() {
    if (!RemoteConfig::IsReady()) return;
    _eventStartDate = RemoteConfig::GetValue("NY_EV_START", _eventStartDate);
    _eventDurationDays = WholeNumber(RemoteConfig::GetValue("NY_EVENT_DAY", std::to_string(_eventDurationDays)));
    EventTimer.Initialize(NYEventConfig::Instance().EventName, _eventStartDate, _eventDurationDays);
    if (EventTimer.Finished()) return Finish();
    _finished = false;
    _enabled = true;
    OnEventActivatedByConfig->Raise();
}

void NYEventHandler::Finish() {
    _finished = true;
    _enabled = false;
    OnEventFinished->Raise();
}

void NYEventHandler::Update() {
    if (_finished || !_enabled) return;
    airdrops->Tick();
    EventTimer.Tick();
}

bool NYEventHandler::IsRewardClaimed(std::string_view id) {
    const NYEventHandler* handler = Instance();
    return handler && std::ranges::count(handler->rewards->ClaimedRewardsId(), id) > 0;
}

}  // namespace game::NYEvent2025
