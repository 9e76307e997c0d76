#pragma once

namespace game {

// Turns the light and sky of the open map into those of the night, and back. The player has his flashlight at night.
void SetNight(bool night);

}  // namespace game
