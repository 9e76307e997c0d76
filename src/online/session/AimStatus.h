#pragma once

namespace game::TarnwickOnline {

// Whether a fire button of a room aims before it shoots.
enum class AimStatus { Off, On };

}  // namespace game::TarnwickOnline
