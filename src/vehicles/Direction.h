#pragma once

namespace game::Trundor {

enum class Direction { up, down, left, right, forward, back };

}  // namespace game::Trundor
