#pragma once

namespace game::Layer {

// The zones round actors that tell whom their blows reach. They notice bodies alone: with the ground and every limb of
// a crowd they would meet thousands of things at each step.
inline constexpr int ActorReach = 11;
// Small rockets that are stuck onto things. The crosshair finds them, and nothing else meets them: hundreds may sit in
// one place.
inline constexpr int RocketShell = 12;

}  // namespace game::Layer
