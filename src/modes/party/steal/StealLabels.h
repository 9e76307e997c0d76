#pragma once

#include <string>

#include "engine/ui/Text.h"

namespace game::Logic::StealMode {

// Adds a text in the world that turns towards the player. It may contain colour tags.
Text& AddLabel(engine::Transform& parent, const std::string& name, Vector3 place, Vector2 size, float lineHeight);

}  // namespace game::Logic::StealMode
