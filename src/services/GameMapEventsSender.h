#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "services/PlayStretch.h"

namespace game {

// Announces when a map and its play layer are loaded and when they are gone, and reports how long each map is played.
class GameMapEventsSender : public NewestSingleton<GameMapEventsSender> {
public:
    static inline Static<Event<>> OnMapLoaded;
    static inline Static<Event<>> OnMapUnloaded;  // also raised for a map that was never loaded completely
    static bool IsMapLoadedNow() { return *instance && (*instance)->IsMapLoaded; }

    bool IsMapLoaded = false;

    static std::string GetPlaytimeKey();          // key of the seconds in the preferences
    static std::string GetLastSentPlaytimeKey();  // key of the whole minutes that were reported last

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
