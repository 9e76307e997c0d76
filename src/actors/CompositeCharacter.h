#pragma once

#include "engine/base/Component.h"

namespace game {

// A character that the player put together from parts.
class CompositeCharacter : public Component {
public:
    bool Initialized = false;  // all parts are in place
};

}  // namespace game
