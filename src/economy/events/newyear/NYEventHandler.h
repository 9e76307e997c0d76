#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/EventTimer.h"
#include "core/Singleton.h"
#include "economy/events/newyear/AirdropsHandler.h"
#include "economy/events/newyear/NYEventRewardsHandler.h"

namespace game::NYEvent2025 {

// The snowball event. The maker's settings say until when it runs; before its first day it runs too. While it does,
// snowballs fall from the sky, and they buy the rewards of the track.
class NYEventHandler : public FirstSingleton<NYEventHandler> {
public:
    static inline Static<Event<>> OnEventFinished;           // perhaps more than once
    static inline Static<Event<>> OnEventActivatedByConfig;  // also when only its end has changed

    Consumable Snowballs{"Snowball"};
    Logic::EventTimer EventTimer;
    std::unique_ptr<NYPersistentDataService> persistentDataService;
    std::unique_ptr<NYEventRewardsHandler> rewards;
    std::unique_ptr<AirdropsHandler> airdrops;

    bool Enabled() const { return _enabled; }
    static bool IsRunning() { return Instance() && Instance()->Enabled(); }
    // Whether the player has this reward, also after the event.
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
