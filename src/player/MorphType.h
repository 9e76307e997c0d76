#pragma once

namespace game {

// What the player can turn into. The numbers are stored in scenes.
enum class MorphType { Default, Omni, Godzilla, TheRam, HuggyWuggy };

}  // namespace game
