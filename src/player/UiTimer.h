#pragma once

#include <functional>
#include <optional>
#include <string>

#include "core/Timers.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/render/WorldText.h"
#include "engine/ui/Text.h"

namespace game {

// A countdown on the play screen, with a title and a message.
class UiTimer : public Component {
public:
    Ref<GameObject> timerObject;
    Ref<Text> timerTxt, additionalMessageTxt, titleTxt;

    // Calls back a second after it has shown 0. Without `resetLastTimer` one that runs goes on beside it.
    void SetTimer(int seconds, std::function<void()> onFinished, std::string_view title, std::string_view message,
                  bool resetLastTimer);
    void UpdateTimer(int second);

private:
    Routine Count(int seconds, std::function<void()> onFinished);

    RoutineHandle timerRoutine;
};

// Shows a long countdown that goes on while the game is closed, and starts it again when it ends.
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

    static constexpr float _checkTimeDelay = 1;  // seconds between two looks
    std::optional<TimerGlobal> _timer;
    float _currentTime = 0;
    RoutineHandle restart;
};

}  // namespace game
