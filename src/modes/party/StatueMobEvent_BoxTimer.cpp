#include "modes/party/StatueMobEvent_BoxTimer.h"

namespace game {

bool StatueMobEvent_BoxTimer::IsMobUnlocked() {
    const StatueMobEventHandler* event = StatueMobEventHandler::Instance();
    return !event || event->GetEventStatus() == StatueMobEventHandler::EventStatus::Ended;
}

void StatueMobEvent_BoxTimer::OnEnable() {
    StatueMobEventHandler* event = StatueMobEventHandler::Instance();
    if (!event) return gameObject.SetActive(false);
    event->OnEventEnded.Add(*this, &StatueMobEvent_BoxTimer::Redraw);
    Redraw();
}

void StatueMobEvent_BoxTimer::OnDisable() {
    if (auto* event = StatueMobEventHandler::Instance())
        event->OnEventEnded.Remove(*this, &StatueMobEvent_BoxTimer::Redraw);
}

void StatueMobEvent_BoxTimer::Update() {
    const StatueMobEventHandler* event = StatueMobEventHandler::Instance();
    if (_time && event && event->Timer) _time->SetText(event->Timer->RemainingTimeFormatted());
}

void StatueMobEvent_BoxTimer::Redraw() {
    const bool free = IsMobUnlocked();
    if (_adsIcon) _adsIcon->SetActive(free);
    if (free) gameObject.SetActive(false);
}

}  // namespace game
