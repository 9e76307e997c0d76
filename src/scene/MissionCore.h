#pragma once

// No scene of the game has it.

#include "engine/base/Component.h"

namespace game {

// Marks what only exists in mission play.
class MissionCore : public Component {};

}  // namespace game
