#pragma once

#include "modes/party/StatueMobEventHandler.h"

namespace game {

// Stands on the panel's item of the event's monster, which cannot be chosen before the event has ended.
class StatueMobEvent_BoxTimer : public Component {
public:
    static bool IsMobUnlocked() {
        const StatueMobEventHandler* event = StatueMobEventHandler::Instance();
        return !event || event->GetEventStatus() == StatueMobEventHandler::EventStatus::Ended;
    }
};

}  // namespace game
