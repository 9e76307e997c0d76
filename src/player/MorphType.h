#pragma once

namespace game {

// The forms that the player can take. The numbers are stored in scenes.
enum class MorphType { Default, Omni, Godzilla, TheRam, HuggyWuggy };

}  // namespace game
