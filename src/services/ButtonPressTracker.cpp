#include "services/ButtonPressTracker.h"

#include "engine/base/Coroutine.h"
#include "engine/base/World.h"
#include "engine/ui/Button.h"
#include "services/CloudAnalyticManager.h"

namespace game {

Routine ButtonPressTracker::FindButtons() {
    co_await Seconds(1);
    for (Button* button : FindComponents<Button>(true)) button->OnClick.Add(*this, &ButtonPressTracker::Count);
}

void ButtonPressTracker::Count() { CloudAnalyticManager::TryTriggerEvent("any_button_pressed"); }

}  // namespace game
