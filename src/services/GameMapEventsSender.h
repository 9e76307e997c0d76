#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "services/PlayStretch.h"

namespace game {

// Tells when a map and its gameplay layer both stand and when they go, and reports how long each map is played.
class GameMapEventsSender : public NewestSingleton<GameMapEventsSender> {
public:
    static inline Static<Event<>> OnMapLoaded;
    static inline Static<Event<>> OnMapUnloaded;  // also of a map that was never quite there
    static bool IsMapLoadedNow() { return *instance && (*instance)->IsMapLoaded; }

    bool IsMapLoaded = false;

    static std::string GetPlaytimeKey();          // seconds, in the preferences
    static std::string GetLastSentPlaytimeKey();  // whole minutes

    void OnEnable() override { stretch.Begin(); }
    void Start() override;
    void OnDisable() override { HandleSessionEnd(); }
    void OnApplicationFocus(bool focused) override { focused ? stretch.Begin() : HandleSessionEnd(); }
    void OnApplicationPause(bool paused) override { paused ? HandleSessionEnd() : stretch.Begin(); }
    void OnApplicationQuit() override { HandleSessionEnd(); }
    void OnDestroy() override;

private:
    Routine WaitForMap();
    void HandleSessionEnd();

    PlayStretch stretch;
};

}  // namespace game
