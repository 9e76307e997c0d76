#pragma once

#include <vector>

#include "engine/base/Ref.h"
#include "engine/math/Geometry.h"

namespace game {

class BuildingComponent;

// The places along the edges of a building part where others join it.
class SnapPoints {
public:
    // Sides as the part sees them: north is forward, east is right.
    enum class Side { None, North, East, South, West };

    struct Point {
        Side side = Side::None;
        Vector3 place;  // in the part's own coordinates
        // The parts at this point: the one in front of it, the one behind it, and the one that continues this part.
        Ref<BuildingComponent> northPerpendicularBuildingComponent, southPerpendicularBuildingComponent,
            parallelBuildingComponent;
        Ref<GameObject> stub;  // a lath that covers the joint while a neighbour is there; may be null

        explicit operator bool() const { return side != Side::None; }
    };

    Vector3 origin;  // the middle of the set, in the part's own coordinates
    std::vector<Point> points;

    // Returns an empty point if there is none.
    Point GetPointBySide(Side side) const;
    static Side GetOppositeSide(Side side);
};

}  // namespace game
