#include "world/SnapPoints.h"

#include <algorithm>

#include "world/BuildingComponent.h"

namespace game {

SnapPoints::Point SnapPoints::GetPointBySide(Side side) const {
    const auto found = std::ranges::find(points, side, &Point::side);
    return found == points.end() ? Point{} : *found;
}

SnapPoints::Side SnapPoints::GetOppositeSide(Side side) {
    switch (side) {
        case Side::North: return Side::South;
        case Side::East: return Side::West;
        case Side::South: return Side::North;
        case Side::West: return Side::East;
        default: return Side::None;
    }
}

}  // namespace game
