#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"

namespace game {

// Keeps the ground's grass and flowers from growing through floors: those of the map, and those that players build.
class Lawn : public Component {
public:
    std::vector<Bounds> floors;  // floors of the map, in the world

    void Start() override;

private:
    Routine Watch();
};

}  // namespace game
