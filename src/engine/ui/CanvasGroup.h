#pragma once

#include "engine/base/Component.h"

namespace engine {

// Affects everything below it on the canvas.
class CanvasGroup : public Component {
public:
    float alpha = 1;
    bool interactable = true;     // false: buttons and other controls do not react
    bool blocksPointers = true;   // false: fingers and mouse reach what lies behind
    bool ignoresParents = false;  // true: the groups above have no effect
};

// Hides those parts of its descendants that lie outside its rectangle.
class Mask : public Component {};

}  // namespace engine
