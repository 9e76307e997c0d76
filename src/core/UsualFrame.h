#pragma once

namespace game {

// For rules that count by the frame: they mean sixty frames a second, also where a screen shows more or fewer.
inline constexpr float UsualFrame = 1.0f / 60;  // seconds

}  // namespace game
