#pragma once

namespace game {

// Makes the objects that live from the first scene to the end of the run: the online session, the catalogue, coins,
// events, the arena, pauses, sound, clock. Objects that exist already stay.
void StartServices();

}  // namespace game
