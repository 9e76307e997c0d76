#pragma once

#include <functional>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/ui/Text.h"

namespace game {

// A countdown on the play screen, with a title and a message.
class UiTimer : public Component {
public:
    Ref<GameObject> timerObject;
    Ref<Text> timerTxt, additionalMessageTxt, titleTxt;

    // Calls `onFinished` a second after the countdown has shown 0. Without `resetLastTimer` a countdown that is running
    // goes on beside the new one.
    void SetTimer(int seconds, std::function<void()> onFinished, std::string_view title, std::string_view message,
                  bool resetLastTimer);
    void UpdateTimer(int second);
    void Hide();  // ends the countdown without calling `onFinished`

private:
    Routine Count(int seconds, std::function<void()> onFinished);

    RoutineHandle timerRoutine;
};

}  // namespace game
