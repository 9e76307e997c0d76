#pragma once

#include "engine/base/Ref.h"

namespace engine {
class LineRenderer;
}

namespace game {

// The parts of one beam.
struct LaserStruct {
    Ref<LineRenderer> laser;
    Ref<Transform> laserStart;  // where it leaves the body
    Ref<Transform> sparks;      // there
    Ref<Transform> hitEffect;   // where it ends
};

}  // namespace game
