#pragma once

#include <string>

#include "core/Singleton.h"
#include "economy/events/EventStatus.h"

namespace game {

// The event that sets one monster of the catalogue free after a day. It lives as long as the game runs.
class StatueMobEventHandler : public SingletonHolder<StatueMobEventHandler> {
public:
    using EventStatus = Logic::BlackFridayEvent::EventStatus;

    std::string _currentMobType;  // the monster

    EventStatus GetEventStatus() const;

    void Wake() override;
};

}  // namespace game
