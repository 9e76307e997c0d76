#pragma once

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game {

// Tells when a map and its gameplay layer both stand, and when they go.
class GameMapEventsSender : public NewestSingleton<GameMapEventsSender> {
public:
    static bool IsMapLoadedNow() { return *instance && (*instance)->IsMapLoaded; }

    static inline Static<Event<>> OnMapLoaded;
    static inline Static<Event<>> OnMapUnloaded;  // also of a map that was never quite there

    bool IsMapLoaded = false;

    void Update() override;
    void OnDestroy() override { OnMapUnloaded->Raise(); }
};

}  // namespace game
