#pragma once

#include "engine/base/Ref.h"

namespace engine {
class LineRenderer;
}

namespace game {

// The parts of one beam.
struct LaserStruct {
    Ref<LineRenderer> laser;
    Ref<Transform> laserStart;  // point where the beam leaves the body
    Ref<Transform> sparks;      // effect at this point
    Ref<Transform> hitEffect;   // effect at the end of the beam
};

}  // namespace game
