#pragma once

#include "core/Singleton.h"
#include "economy/events/DatedEvent.h"
#include "economy/events/announcement/ItemAnnouncementConfig.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game::Logic::AnnouncementEvent {

// Knows the state of the current announcement. When it has ended, all players have the announced things.
class ItemAnnouncementEventHandler : public FirstSingleton<ItemAnnouncementEventHandler>, public DatedEvent {
public:
    static inline Static<Event<>> OnEventEnd;  // raised once, and only if the end comes while the game runs

    float _checkInterval = 2.5f;  // real seconds

    static bool HasEnded();
    const ItemAnnouncementConfig& Config() const { return ItemAnnouncementConfig::Instance(); }

    void AwakeSingleton() override;
    void Update() override;

private:
    double _lastCheckTime = 0;
    bool _ended = false;
};

}  // namespace game::Logic::AnnouncementEvent
