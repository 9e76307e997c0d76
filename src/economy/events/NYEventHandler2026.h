#pragma once

#include "core/Singleton.h"
#include "economy/events/DatedEvent.h"

namespace game {

// The days around the New Year of 2026, in which things of the shop stand in the maps at half their price.
class NYEventHandler2026 : public FirstSingleton<NYEventHandler2026>, public DatedEvent {
public:
    NYEventHandler2026() {
        StartDate = DateTime::FromParts(2025, 12, 22);
        EndDate = DateTime::FromParts(2026, 1, 5);
    }
};

}  // namespace game
