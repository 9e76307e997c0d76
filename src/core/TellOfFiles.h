#pragma once

namespace game {

// Tells the player what couldn't be stored or read since the last call. Called every frame.
void TellOfFiles();

}  // namespace game
