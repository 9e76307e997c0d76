#pragma once

#include "engine/base/Component.h"

namespace game {

// Marks one of several looks.
class SkinIdHolder : public Component {
public:
    int skinId = 0;
};

}  // namespace game
