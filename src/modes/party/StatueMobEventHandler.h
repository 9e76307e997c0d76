#pragma once

#include <optional>
#include <string>

#include "core/Singleton.h"
#include "core/TimerGlobal.h"
#include "economy/events/EventStatus.h"
#include "engine/base/Event.h"

namespace game {

// The event that unlocks one monster of the catalogue a day after the first start. Exists as long as the game runs.
class StatueMobEventHandler : public SingletonHolder<StatueMobEventHandler> {
public:
    using EventStatus = Logic::BlackFridayEvent::EventStatus;
    static constexpr float TIMER_LENGTH_MINUTES = 1440;

    std::string _currentMobType;  // the monster's type; empty: there is no countdown, and the monster stays locked
    std::string _timerId = "Timer_StatueMobEvent";
    std::optional<TimerGlobal> Timer;  // empty once the event is over
    Event<> OnEventEnded;

    const std::string& CurrentMobType() const { return _currentMobType; }
    EventStatus GetEventStatus() const;
    static bool IsEventFinished(const std::string& mob);
    static void SaveEventFinished(const std::string& mob);
    static void ClearData(const std::string& mob, const std::string& id);

    void Wake() override;
    void Start() override;
    void Update() override;

private:
    void OnTimerFinished();
};

}  // namespace game
