#pragma once

#include <string>
#include <string_view>

#include "engine/base/GameObject.h"

namespace game {

// What the player presses for a control on the device that he used last, for him to read. With keys it is `key`, or
// what he has chosen in its place; with a gamepad its button. Nothing without one, or while it does something else.
std::string PressedFor(std::string_view control, std::string_view key);

// Writes this on a control of the play screen. Nothing on a device without keys.
void AddKey(GameObject& control, std::string_view key);

}  // namespace game
