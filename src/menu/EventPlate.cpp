#include "menu/EventPlate.h"

#include "economy/SeasonEvents.h"
#include "engine/data/Preferences.h"

namespace game {

void EventPlate::Wake() {
    const bool finished = Preferences().GetInt("EventFinished_" + _eventName) == 1;
    if (finished || (_eventName == "NYEvent2026" && SeasonEvents::HasNewYear2026Ended())) gameObject.SetActive(false);
}

}  // namespace game
