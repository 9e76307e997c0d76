#pragma once

#include "engine/base/Component.h"
#include "services/PlayStretch.h"

namespace game::Logic::BlackFridayEvent {

// Counts the time that the player spends on maps while the Black Friday event runs.
class BlackFriday_PlaytimeCounter : public Component {
public:
    void Update() override;
    void OnDisable() override { EndSession(); }
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override;

private:
    void EndSession();

    PlayStretch stretch;
    double _lastUpdateTime = 0;  // real time
    bool _isAway = false;
};

}  // namespace game::Logic::BlackFridayEvent
