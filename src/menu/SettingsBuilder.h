#pragma once

#include "engine/Forward.h"

namespace game {

// Puts the player's settings onto a plate 860 units wide. `panel` is what shows and hides them. In a map they also hold
// the switches for night and fog; the colour of the beam is chosen outside, since tools take it when a map opens.
void BuildSettings(engine::GameObject& plate, engine::GameObject& panel, bool inMap);

}  // namespace game
