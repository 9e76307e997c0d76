#pragma once

#include "engine/base/Static.h"

namespace engine {

// The most pictures a second that the window's loop makes; 0: as many as the screen shows.
struct FrameLimit {
    static inline Static<int> perSecond;
};

}  // namespace engine
