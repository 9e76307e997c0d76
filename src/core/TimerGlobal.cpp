#include "core/TimerGlobal.h"

#include <algorithm>

#include "engine/data/Preferences.h"

namespace game {

TimerGlobal::TimerGlobal(std::string id, float durationMinutes, std::function<void()> onFinished)
    : _id(std::move(id)), _durationMinutes(durationMinutes), _onFinished(std::move(onFinished)) {
    LoadOrStart();
}

void TimerGlobal::LoadOrStart() {
    if (!DateTime::ParseIso(Preferences().GetText(GetPrefsKey()))) {
        StartNewTimer(_id, _durationMinutes, _onFinished);
        return;
    }
    isRunning = true;
    Tick();  // the time may have run out while the game was closed
}

void TimerGlobal::StartNewTimer(std::string id, float durationMinutes, std::function<void()> onFinished) {
    _id = std::move(id);
    _durationMinutes = durationMinutes;
    _onFinished = std::move(onFinished);
    isRunning = true;
    Preferences().SetText(GetPrefsKey(), engine::Time().UtcDate().Format("yyyy-MM-dd'T'HH:mm:ss.fff'0000Z'"));
    Preferences().Save();
}

double TimerGlobal::SecondsLeft(double passed, double wait) {
    return passed < -wait ? 0 : std::max(0.0, wait - passed);
}

double TimerGlobal::RemainingTime() const {
    if (!isRunning) return 0;
    // Reads the beginning each time, since another timer with the same id may have been started anew.
    const auto start = DateTime::ParseIso(Preferences().GetText(GetPrefsKey()));
    if (!start) return 0;
    return SecondsLeft(engine::Time().UtcDate() - *start, _durationMinutes * 60.0);
}

std::string TimerGlobal::RemainingTimeFormatted() const {
    const auto seconds = int64_t(RemainingTime());
    char text[32];
    std::snprintf(text, sizeof text, "%02d:%02d:%02d", int(seconds / 3600), int(seconds / 60 % 60), int(seconds % 60));
    return text;
}

void TimerGlobal::Tick() {
    if (RemainingTime() > 0) return;
    isRunning = false;
    Preferences().Delete(GetPrefsKey());
    const auto finished = _onFinished;  // a copy, since the call may start this timer again with another function
    if (finished) finished();
}

}  // namespace game
