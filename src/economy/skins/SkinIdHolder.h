#pragma once

#include "engine/base/Component.h"

namespace game {

// Marks a figure with the number of its skin.
class SkinIdHolder : public Component {
public:
    int skinId = 0;                    // below 0: the figure is no skin but belongs to a screen
    Vector3 showScale = Vector3::One;  // scale while it is shown as a preview
};

}  // namespace game
