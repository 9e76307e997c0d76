#pragma once

#include <vector>

#include "engine/base/Ref.h"
#include "engine/math/Geometry.h"

namespace game {

class BuildingComponent;

// The places along the edges of a building part where others join it.
class SnapPoints {
public:
    // As the part sees it: north is forward, east is right.
    enum class Side { None, North, East, South, West };

    struct Point {
        Side side = Side::None;
        Vector3 place;  // in the part's own coordinates
        // What stands there: before the point and behind it, and what goes on in line with the part.
        Ref<BuildingComponent> northPerpendicularBuildingComponent, southPerpendicularBuildingComponent,
            parallelBuildingComponent;
        Ref<GameObject> stub;  // covers the joint while a neighbour is there; may be absent

        explicit operator bool() const { return side != Side::None; }
    };

    Vector3 origin;  // the middle of the set, in the part's own coordinates
    std::vector<Point> points;

    // An empty point when there is none.
    Point GetPointBySide(Side side) const;
    static Side GetOppositeSide(Side side);
};

}  // namespace game
