#pragma once

#include "engine/Forward.h"

namespace game {

// Puts the player's settings onto a plate that is 860 units wide. `panel` is the object that shows and hides them. In a
// map the settings also have switches for night and fog. The colour of the gravity gun's beam can be chosen only in the
// menu, since tools read it when a map opens.
void BuildSettings(engine::GameObject& plate, engine::GameObject& panel, bool inMap);

}  // namespace game
