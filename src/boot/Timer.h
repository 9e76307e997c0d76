#pragma once

#include <string>

#include "engine/base/Component.h"
#include "engine/base/DateTime.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"

namespace game {

// A clock that the player cannot move by changing that of his device: the time of a public service, asked once a run.
class Timer : public Component {
public:
    static Timer* Instance() { return instance->Get(); }
    static inline Static<DateTime> TimeNow;  // UTC; without meaning until `initialized`
    static inline Static<bool> initialized{false};

    std::string timeNow;  // TimeNow as a text

    void SetTimeNowFromServer(int64_t unixSeconds);

    void Wake() override;
    void Start() override { StartRoutine(AskServer()); }
    void Update() override;

private:
    Routine AskServer();

    static inline Static<Ref<Timer>> instance;
    DateTime serverTimeNow;
    double answeredAt = 0;  // real time
};

}  // namespace game
