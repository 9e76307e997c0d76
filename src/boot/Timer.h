#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/base/DateTime.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"

namespace game {

// A clock that the player cannot change with the clock of his device. It asks a public time service once in each run.
// If the settings name no such service, it uses the device's clock.
class Timer : public FirstSingleton<Timer> {
public:
    static inline Static<DateTime> TimeNow;  // UTC; meaningless until `initialized` is true
    static inline Static<bool> initialized{false};

    std::string timeNow;  // TimeNow as a text

    void SetTimeNowFromServer(int64_t unixSeconds);
    // Adds the seconds for which the machine was asleep, since the game's clock didn't count them.
    void AddSleep(double seconds) { answeredAt -= seconds; }

    void Start() override { StartRoutine(AskServer()); }
    void Update() override;

private:
    Routine AskServer();

    DateTime serverTimeNow;
    double answeredAt = 0;  // real time at which the service answered
};

}  // namespace game
