#pragma once

namespace game {

// Makes what lives from the first scene to the end of the run: the session, the catalogue, coins, the event of many
// characters, the arena, pauses, sound, clock. What is there already stays.
void StartServices();

}  // namespace game
