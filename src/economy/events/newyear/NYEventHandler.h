#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/EventTimer.h"
#include "core/Singleton.h"
#include "economy/events/newyear/AirdropsHandler.h"
#include "economy/events/newyear/NYEventRewardsHandler.h"

namespace game::NYEvent2025 {

// The snowball event. Remote settings say when it ends; it also runs before its first day. While it runs, crates with
// snowballs fall from the sky, and snowballs buy the rewards of the reward track.
class NYEventHandler : public FirstSingleton<NYEventHandler> {
public:
    static inline Static<Event<>> OnEventFinished;           // may be raised more than once
    static inline Static<Event<>> OnEventActivatedByConfig;  // also raised when only the end date has changed

    Consumable Snowballs{"Snowball"};
    Logic::EventTimer EventTimer;
    std::unique_ptr<NYPersistentDataService> persistentDataService;
    std::unique_ptr<NYEventRewardsHandler> rewards;
    std::unique_ptr<AirdropsHandler> airdrops;

    bool Enabled() const { return _enabled; }
    static bool IsRunning() { return Instance() && Instance()->Enabled(); }
    // Whether the player has claimed this reward. Also works after the event has ended.
    static bool IsRewardClaimed(std::string_view id);

    void ConfigReceivedTest() { Activate(); }

    void AwakeSingleton() override;
    void Update() override;

private:
    void Activate();
    void Finish();

    bool _enabled = false, _finished = false;
    int _eventDurationDays = 0;
    std::string _eventStartDate = "20.12.23";
};

}  // namespace game::NYEvent2025
