#pragma once

#include <optional>
#include <string>

#include "core/TimerGlobal.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/render/WorldText.h"
#include "engine/ui/Text.h"

namespace game {

// Shows a long countdown that goes on while the game is closed, and restarts when it ends.
class GlobalTimerDisplay : public Component {
public:
    bool _createTimerOnStart = true, _autoRestartTimer = true;
    std::string _timerId;
    Ref<Text> _time;
    Ref<WorldText> _timeMeshDisplay;
    float _timerMinutes = 1440;

    void Initialize(const TimerGlobal& timer) { _timer = timer; }

    void OnEnable() override { _currentTime = _checkTimeDelay; }
    void Start() override;
    void Update() override;

private:
    void OnTimerFinished();
    Routine Restart();

    static constexpr float _checkTimeDelay = 1;  // seconds between two updates of the text
    std::optional<TimerGlobal> _timer;
    float _currentTime = 0;
    RoutineHandle restart;
};

}  // namespace game
