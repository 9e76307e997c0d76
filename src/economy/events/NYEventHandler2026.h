#pragma once

#include "core/Singleton.h"
#include "economy/events/DatedEvent.h"

namespace game {

// The event around the New Year of 2026. While it runs, things of the shop are offered on the maps at half their price.
class NYEventHandler2026 : public FirstSingleton<NYEventHandler2026>, public DatedEvent {
public:
    NYEventHandler2026() {
        StartDate = DateTime::FromParts(2025, 12, 22);
        EndDate = DateTime::FromParts(2026, 1, 5);
    }
};

}  // namespace game
