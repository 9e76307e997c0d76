#pragma once

#include "engine/base/Component.h"
#include "engine/math/Quaternion.h"

namespace game::TarnwickOnline {

// Marks the outline of a large craft by its children: where one of them touches a wall, the craft has no room.
class SpawnWallsDetector : public Component {
public:
    // Whether the craft would have room at `place`. The template itself stays where it is.
    bool IsNotTouchWalls(const Pose& place) const;
};

}  // namespace game::TarnwickOnline
