#pragma once

#include "engine/base/Component.h"

namespace game {

// Marks one of several looks.
class SkinIdHolder : public Component {
public:
    int skinId = 0;                    // below 0: no skin, but a figure that serves a screen
    Vector3 showScale = Vector3::One;  // of a preview
};

}  // namespace game
