#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace game {

// Tells when the map and its gameplay layer both stand.
class GameMapEventsSender : public Component {
public:
    static GameMapEventsSender* Instance() { return instance->Get(); }
    static bool IsMapLoadedNow() { return *instance && (*instance)->IsMapLoaded; }

    bool IsMapLoaded = false;
    Event<> OnMapLoaded;

    void Wake() override { instance = Ref<GameMapEventsSender>(this); }
    void Update() override;

private:
    static inline Static<Ref<GameMapEventsSender>> instance;
};

}  // namespace game
