#include "modes/party/redlight/TimerUI.h"

#include "core/Format.h"

namespace game {

void TimerUI::RedrawTimer(int seconds) { _timeText->SetText(Format("{0:00}:{1:00}", seconds / 60, seconds % 60)); }

}  // namespace game
