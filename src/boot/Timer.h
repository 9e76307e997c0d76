#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/base/DateTime.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"

namespace game {

// A clock that the player cannot move by changing that of his device: the time of a public service, asked once a run.
// Where the settings name none, this device's clock has to do.
class Timer : public FirstSingleton<Timer> {
public:
    static inline Static<DateTime> TimeNow;  // UTC; without meaning until `initialized`
    static inline Static<bool> initialized{false};

    std::string timeNow;  // TimeNow as a text

    void SetTimeNowFromServer(int64_t unixSeconds);
    // The machine slept so many seconds, which no frame has counted.
    void AddSleep(double seconds) { answeredAt -= seconds; }

    void Start() override { StartRoutine(AskServer()); }
    void Update() override;

private:
    Routine AskServer();

    DateTime serverTimeNow;
    double answeredAt = 0;  // real time
};

}  // namespace game
