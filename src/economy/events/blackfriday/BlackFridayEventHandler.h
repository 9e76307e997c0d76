#pragma once

#include <memory>

#include "core/Singleton.h"
#include "economy/events/DatedEvent.h"
#include "economy/events/blackfriday/BlackFridayConfig.h"
#include "economy/events/blackfriday/BlackFridayPersistentDataService.h"

namespace game::Logic::BlackFridayEvent {

// The days around Black Friday of 2025, in which time on maps brings rewards.
class BlackFridayEventHandler : public FirstSingleton<BlackFridayEventHandler>, public DatedEvent {
public:
    static constexpr const char* PlaytimeKey = "BlackFridayPlaytime";  // whole seconds, without the current stretch

    float PlayTime = 0;  // seconds, with it

    BlackFridayEventHandler() {
        StartDate = DateTime::FromParts(2025, 11, 26);
        EndDate = DateTime::FromParts(2025, 12, 2);
    }
    const BlackFridayConfig& Config() const { return BlackFridayConfig::Instance(); }
    bool IsRewardClaimed(std::string_view id) const;
    void AddClaimedReward(const std::string& id) { _savedDataService->AddClaimedReward(id); }
    bool HasUnclaimedRewards() const;

    void AwakeSingleton() override;

private:
    std::unique_ptr<BlackFridayPersistentDataService> _savedDataService;
};

}  // namespace game::Logic::BlackFridayEvent
