#pragma once

namespace game {

// Tells the player which files couldn't be stored or read since the last call. Call it every frame.
void TellOfFiles();

}  // namespace game
