#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"

namespace game {

// Keeps grass and flowers of the ground that it is on from growing through floors: those of the map, and those that
// players lay.
class Lawn : public Component {
public:
    std::vector<Bounds> floors;  // of the map, in the world

    void Start() override;

private:
    Routine Watch();
};

}  // namespace game
