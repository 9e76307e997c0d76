#pragma once

#include "core/Singleton.h"
#include "economy/events/DatedEvent.h"
#include "economy/events/announcement/ItemAnnouncementConfig.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game::Logic::AnnouncementEvent {

// Knows how far the current announcement is. With its end the announced things belong to everybody.
class ItemAnnouncementEventHandler : public FirstSingleton<ItemAnnouncementEventHandler>, public DatedEvent {
public:
    static inline Static<Event<>> OnEventEnd;  // once, and only if the game sees the end come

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
