#pragma once

namespace game {

// Rules that count by the frame mean sixty frames a second, also where a screen shows more or fewer.
inline constexpr float UsualFrame = 1.0f / 60;  // seconds

}  // namespace game
