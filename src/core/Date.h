#pragma once

#include "engine/data/Json.h"

namespace game::Logic::Common {

// A date as configuration files write it.
struct Date {
    int Day = 0, Month = 0, Year = 0, Hour = 0, Minute = 0;

    RECORD_FIELDS(Day, Month, Year, Hour, Minute)
};

}  // namespace game::Logic::Common
