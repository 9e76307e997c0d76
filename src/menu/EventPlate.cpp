/*
 * Hides the plate of an event when a stored flag marks it finished or, for "NYEvent2026" alone,
 * when its handler reports the end.
 */
#include "menu/EventPlate.h"

#include "economy/events/NYEventHandler2026.h"
#include "engine/data/Preferences.h"

namespace game {

void EventPlate::Wake() {
    const bool finished = Preferences().GetInt("EventFinished_" + _eventName) == 1;
    const NYEventHandler2026* newYear = _eventName == "NYEvent2026" ? NYEventHandler2026::Instance() : nullptr;
    if (finished || (newYear && newYear->GetEventStatus() == DatedEvent::EventStatus::Ended))
        gameObject.SetActive(false);
}

}  // namespace game
