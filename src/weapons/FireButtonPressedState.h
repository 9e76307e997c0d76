#pragma once

namespace game {

// The events of a fire button.
enum class FireButtonPressedState { Begin, Press, Cancel };

}  // namespace game
