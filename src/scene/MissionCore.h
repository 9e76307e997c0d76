#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"

namespace game {

// Marks objects that exist only in mission play.
class MissionCore : public Component {};

}  // namespace game
