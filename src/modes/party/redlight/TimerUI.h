#pragma once

#include "engine/base/Component.h"
#include "engine/ui/Text.h"

namespace game {

// A clock that shows minutes and seconds.
class TimerUI : public Component {
public:
    Ref<Text> _timeText;

    void SetActive(bool shown) { gameObject.SetActive(shown); }
    void RedrawTimer(int seconds);
};

}  // namespace game
