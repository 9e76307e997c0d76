#pragma once

namespace game {

// What a flying enemy or a drone is about.
enum class FlyingStates { MoveToPoint, OnPoint, Firing, Die };

}  // namespace game
