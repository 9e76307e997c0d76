#pragma once

#include "engine/base/Component.h"

namespace engine {

// Works on all that lies below it on the canvas.
class CanvasGroup : public Component {
public:
    float alpha = 1;
    bool interactable = true;     // off: buttons and the like do not react
    bool blocksPointers = true;   // off: pointers go through
    bool ignoresParents = false;  // groups above do not count
};

// Hides what reaches out of its rectangle.
class Mask : public Component {};

}  // namespace engine
