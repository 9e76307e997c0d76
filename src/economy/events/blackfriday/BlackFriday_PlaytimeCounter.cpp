#include "economy/events/blackfriday/BlackFriday_PlaytimeCounter.h"

#include "economy/events/blackfriday/BlackFridayEventHandler.h"
#include "engine/data/Preferences.h"
#include "engine/math/MathHelpers.h"
#include "services/GameMapEventsSender.h"

namespace game::Logic::BlackFridayEvent {

static int Total(double stretch) {
    return Preferences().GetInt(BlackFridayEventHandler::PlaytimeKey) + Math::RoundToInt(float(stretch));
}

void BlackFriday_PlaytimeCounter::Update() {
    BlackFridayEventHandler* event = BlackFridayEventHandler::Instance();
    if (_isAway || !event || !event->IsEventRunning() || !GameMapEventsSender::IsMapLoadedNow()) return;
    stretch.Begin();
    const double now = Time().RealNow();
    if (now - _lastUpdateTime <= 1) return;
    _lastUpdateTime = now;
    event->PlayTime = float(Total(stretch.Seconds()));
}

// Stores the time of this stretch. If the event has ended meanwhile, the stretch doesn't count.
void BlackFriday_PlaytimeCounter::EndSession() {
    const double seconds = stretch.End();
    BlackFridayEventHandler* event = BlackFridayEventHandler::Instance();
    if (seconds <= 0 || !event || !event->IsEventRunning()) return;
    Preferences().Add(BlackFridayEventHandler::PlaytimeKey, Math::RoundToInt(float(seconds)));
    Preferences().Save();
    event->PlayTime = float(Total(0));
}

void BlackFriday_PlaytimeCounter::OnApplicationPause(bool paused) {
    _isAway = paused;
    if (paused) EndSession();
}

void BlackFriday_PlaytimeCounter::OnApplicationQuit() {
    _isAway = true;
    EndSession();
}

}  // namespace game::Logic::BlackFridayEvent
