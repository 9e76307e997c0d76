#pragma once

#include <string>
#include <string_view>

#include "engine/base/GameObject.h"

namespace game {

// Returns the label of the key or gamepad button that works `control` on the device that the player used last. With a
// keyboard this is `key`, or the key that the player chose in its place. Empty if there is none, or if it does
// something else at the moment.
std::string PressedFor(std::string_view control, std::string_view key);

// Writes this label on a control of the play screen. Does nothing on devices without a keyboard.
void AddKey(GameObject& control, std::string_view key);

}  // namespace game
