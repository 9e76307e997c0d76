#pragma once

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game::Logic::AnnouncementEvent {

enum class EventStatus { None, Waiting, Running, Ended };

// Knows how far the announced event is that reveals new items.
class ItemAnnouncementEventHandler : public NewestSingleton<ItemAnnouncementEventHandler> {
public:
    static inline Static<Event<>> OnEventEnd;

    EventStatus GetEventStatus() const { return eventStatus; }

protected:
    EventStatus eventStatus = EventStatus::None;
};

}  // namespace game::Logic::AnnouncementEvent
