#pragma once

namespace game {

// The states of a flying enemy or a drone.
enum class FlyingStates { MoveToPoint, OnPoint, Firing, Die };

}  // namespace game
