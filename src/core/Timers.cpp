#include "core/Timers.h"

#include <algorithm>
#include <cmath>

#include "core/DateConverter.h"
#include "engine/data/Preferences.h"

namespace game {

// --- TimerGlobal ---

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
    Tick();  // it may have run out meanwhile
}

void TimerGlobal::StartNewTimer(std::string id, float durationMinutes, std::function<void()> onFinished) {
    _id = std::move(id);
    _durationMinutes = durationMinutes;
    _onFinished = std::move(onFinished);
    isRunning = true;
    Preferences().SetText(GetPrefsKey(), engine::Time().UtcDate().Format("yyyy-MM-dd'T'HH:mm:ss.fff'0000Z'"));
    Preferences().Save();
}

double TimerGlobal::RemainingTime() const {
    if (!isRunning) return 0;
    // Read again each time: another timer of the same id may have started anew.
    const auto start = DateTime::ParseIso(Preferences().GetText(GetPrefsKey()));
    if (!start) return 0;
    return std::max(0.0, start->AddSeconds(_durationMinutes * 60.0) - engine::Time().UtcDate());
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
    const auto finished = _onFinished;  // may start this timer anew with another one
    if (finished) finished();
}

namespace Logic {

// --- TimerLocal ---

void TimerLocal::StartNew(float seconds) {
    CurrentTime = Time = seconds;
    _startTime = engine::Time().RealNow();
    _isRunning = true;
}

void TimerLocal::Tick() {
    if (!_isRunning || CurrentTime <= 0) return;
    CurrentTime = Time - float(engine::Time().RealNow() - _startTime);
    if (CurrentTime > 0) return;
    CurrentTime = 0;
    OnTimerFinished();
}

int TimerLocal::GetTimeSec() const { return int(std::nearbyint(CurrentTime)); }

// --- EventTimer ---

void EventTimer::Initialize(std::string eventName, std::string_view startDate, int durationInDays) {
    _eventName = std::move(eventName);
    _startDateTime = DateConverter::StringDateToDateTime(startDate);
    _durationInDays = durationInDays;
    _endDateTime = _startDateTime.AddDays(durationInDays);
    finished = engine::Time().LocalDate() >= _endDateTime;
    if (finished) OnTimerFinished();
    isActivated = true;
}

void EventTimer::Tick() {
    if (!isActivated || finished || engine::Time().LocalDate() < _endDateTime) return;
    finished = true;
    OnTimerFinished();
}

std::string EventTimer::GetRemainingTime_DHM() const {
    const auto seconds = int64_t(_endDateTime - engine::Time().LocalDate());
    const int64_t days = seconds / 86400;
    auto part = [](int64_t number, const char* unit) { return std::to_string(std::max<int64_t>(0, number)) + unit; };
    return (days >= 1 ? part(days, "d") : "") + " " + part(seconds / 3600 % 24, "h") + " " +
           part(seconds / 60 % 60, "m") + " " + (days < 1 ? part(seconds % 60, "s") : "");
}

}  // namespace Logic

}  // namespace game
