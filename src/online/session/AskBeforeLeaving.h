#pragma once

#include <functional>

namespace game::TarnwickOnline {

// For each button that leads out of a room: `leave` is what it does. When the host of a private lobby goes, all his
// friends go home with him, so he is asked first. Everybody else leaves at once.
void AskBeforeLeaving(std::function<void()> leave);

}  // namespace game::TarnwickOnline
