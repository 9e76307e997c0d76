#pragma once

#include <string>

#include "economy/ItemAnnouncementEventHandler.h"
#include "engine/base/Component.h"
#include "engine/base/Static.h"

namespace game {

// The event that sets one monster of the catalogue free after a day. It lives as long as the game runs.
class StatueMobEventHandler : public Component {
public:
    using EventStatus = Logic::AnnouncementEvent::EventStatus;

    static StatueMobEventHandler* Instance() { return instance->Get(); }

    std::string _currentMobType;  // the monster

    EventStatus GetEventStatus() const;

    void Wake() override;

private:
    static inline Static<Ref<StatueMobEventHandler>> instance;
};

}  // namespace game
