#pragma once

#include <string_view>

#include "engine/base/GameObject.h"

namespace game {

// Writes on a control of the play screen which key does the same. Nothing on a device without keys.
void AddKey(GameObject& control, std::string_view key);

}  // namespace game
