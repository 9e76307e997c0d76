#pragma once

#include "core/Singleton.h"
#include "engine/base/Event.h"

namespace game {

// Tells when the map and its gameplay layer both stand.
class GameMapEventsSender : public NewestSingleton<GameMapEventsSender> {
public:
    static bool IsMapLoadedNow() { return *instance && (*instance)->IsMapLoaded; }

    bool IsMapLoaded = false;
    Event<> OnMapLoaded;

    void Update() override;
};

}  // namespace game
