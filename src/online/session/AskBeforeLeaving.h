#pragma once

#include <functional>

namespace game::TarnwickOnline {

// Called by each button that leads out of a room; `leave` takes the player out. When the host of a private lobby
// leaves, the game ends for his friends, too, so he is asked to confirm it first. For everybody else `leave` runs at
// once.
void AskBeforeLeaving(std::function<void()> leave);

}  // namespace game::TarnwickOnline
