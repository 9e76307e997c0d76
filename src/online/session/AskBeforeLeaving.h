#pragma once

#include <functional>

namespace game::TarnwickOnline {

// Called by each button that leads out of a room; `leave` takes the player out. When the host of a private lobby
// leaves, the game ends for his friends, too, so he is asked to confirm it first. For everybody else `leave` runs at
// once. A host who goes without an answer, as by a lost connection, ends no match: his friends play on, and he can come
// back.
void AskBeforeLeaving(std::function<void()> leave);

}  // namespace game::TarnwickOnline
