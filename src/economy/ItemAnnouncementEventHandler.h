#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game::Logic::AnnouncementEvent {

enum class EventStatus { None, Waiting, Running, Ended };

// Knows how far the announced event is that reveals new items.
class ItemAnnouncementEventHandler : public Component {
public:
    static ItemAnnouncementEventHandler* Instance() { return instance->Get(); }
    static inline Static<Event<>> OnEventEnd;

    EventStatus GetEventStatus() const { return eventStatus; }

    void Wake() override { instance = Ref<ItemAnnouncementEventHandler>(this); }

protected:
    EventStatus eventStatus = EventStatus::None;

private:
    static inline Static<Ref<ItemAnnouncementEventHandler>> instance;
};

}  // namespace game::Logic::AnnouncementEvent
