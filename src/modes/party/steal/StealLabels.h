#pragma once

#include <string>

#include "engine/ui/Text.h"

namespace game::Logic::StealMode {

// Letters with colours of their own that hang in the world and turn to whoever looks at them.
Text& AddLabel(engine::Transform& parent, const std::string& name, Vector3 place, Vector2 size, float lineHeight);

}  // namespace game::Logic::StealMode
