#pragma once

#include <memory>

#include "core/Singleton.h"
#include "economy/events/DatedEvent.h"
#include "economy/events/blackfriday/BlackFridayConfig.h"
#include "economy/events/blackfriday/BlackFridayPersistentDataService.h"

namespace game::Logic::BlackFridayEvent {

// The event around Black Friday of 2025, in which players get rewards for the time that they play on maps.
class BlackFridayEventHandler : public FirstSingleton<BlackFridayEventHandler>, public DatedEvent {
public:
    // Stored whole seconds, without the stretch that is being played.
    static constexpr const char* PlaytimeKey = "BlackFridayPlaytime";

    float PlayTime = 0;  // seconds altogether, with the stretch that is being played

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
