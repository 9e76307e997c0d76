#pragma once

namespace game {

// For rules that count by the frame: they mean sixty frames a second, also where a screen shows more or fewer.
inline constexpr float UsualFrame = 1.0f / 60;  // seconds

// For rules that count by the physics step. Slow motion has shorter steps.
inline constexpr float UsualPhysicsStep = 0.02f;  // seconds

}  // namespace game
