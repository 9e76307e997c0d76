/*
 * Six directions, numbered by their order from 0 to 5.
 */
#pragma once

namespace game {

enum class Direction { up, down, left, right, forward, back };

}  // namespace game
