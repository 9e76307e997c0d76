#pragma once

namespace game {

// What happened to the fire button.
enum class FireButtonPressedState { Begin, Press, Cancel };

}  // namespace game
