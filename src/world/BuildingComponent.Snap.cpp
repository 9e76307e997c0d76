// Finds the place where a carried part joins another one.
#include <algorithm>

#include "core/Layers.h"
#include "engine/physics/PhysicsWorld.h"
#include "world/BuildingComponent.h"

namespace game {

using enum BuildingComponentType;

namespace {

constexpr float upperPart = 0.7f;  // part of a wall's height above which the player aims at its upper edge

const SnapPoints::Point& Nearest(const SnapPoints::Point& first, const SnapPoints::Point& second,
                                 const BuildingComponent& part, Vector3 position) {
    const auto distance = [&](const SnapPoints::Point& point) {
        return Vector3::Distance(part.transform.TransformPoint(point.place), position);
    };
    return distance(second) < distance(first) ? second : first;
}

}  // namespace

bool BuildingComponent::CanSnapTo(const BuildingComponent& other) const {
    return std::ranges::count(ableToSnapTo, other.type) > 0;
}

SnapPoints::Point BuildingComponent::GetNearestSnapPoint(Vector3 position) const {
    const bool upper = upperSnapPoints && transform.InverseTransformPoint(position).y >= upperPart * size.y;
    Point nearest;
    float least = INFINITY;
    for (const Point& point : (upper ? *upperSnapPoints : downSnapPoints).points) {
        const float distance = Vector3::Distance(World(point), position);
        if (distance >= least) continue;
        least = distance;
        nearest = point;
    }
    return nearest;
}

SnapPoints::Point BuildingComponent::GetFreePoint(const BuildingComponent& part) {
    for (const Point& point : part.downSnapPoints.points)
        if (!point.northPerpendicularBuildingComponent) return point;
    return {};
}

Vector3 BuildingComponent::Positioning(Point nearestPoint, const BuildingComponent& other, const RaycastHit& hit) {
    if (!CanSnapTo(other)) return returnableVector = {};
    const Vector3 local = other.transform.InverseTransformPoint(hit.point);
    const bool lower = local.y < upperPart * other.size.y;
    Vector3 result;
    if (IsWall()) {
        if (other.IsWall())
            result = lower ? JoinSide(other, local) : StackOn(other);
        else if (other.type == Floor)
            result = DefaultPositioning(nearestPoint, other, lower, 0);
    } else if (type == Stairs) {
        if (other.type == Stairs) nearestPoint = other.downSnapPoints.GetPointBySide(Side::South);
        if ((other.type == Floor || other.type == Stairs) && !nearestPoint.southPerpendicularBuildingComponent)
            result = DefaultPositioning(nearestPoint, other, true, 0);
    } else if (type == Floor) {
        if (other.type == Floor && snapFloorTilesWithoutGap) return PositionFloorTileEdgeToEdge(nearestPoint, other);
        if (other.IsWall())
            result = FloorAtWall(other, hit, local, lower);
        else if (other.type == Stairs)
            result = FloorAtStairs(other, hit);
        else
            result = DefaultPositioning(nearestPoint, other, lower, other.type == Floor ? 1.0f : 0.0f);
        // Beside a wall or stairs that stand on the ground, the floor would lie unseen in it.
        const float thickness = downSnapPoints.origin.y;
        const std::optional<Vector3> ground = OnGround(result + Vector3::Up * thickness, Layer::Mask(Layer::Default));
        if (result != Vector3::Zero && ground && ground->y > result.y + thickness / 2) result = *ground;
    }
    return returnableVector = result;
}

// Returns the place next to a point of the other part, on its outer side. Turns this part to face the other one.
Vector3 BuildingComponent::DefaultPositioning(Point point, const BuildingComponent& other, bool offset, float down) {
    const auto isOccupied = [&](const Point& each) {
        const BuildingComponent* north = each.northPerpendicularBuildingComponent.Get();
        if (type == Stairs) return each.southPerpendicularBuildingComponent || (north && north->IsWall());
        return north != nullptr;
    };
    if (isOccupied(point)) {
        point = GetFreePoint(other);
        if (!point) {
            componentToSnap = {};
            return returnableVector;
        }
        if (isOccupied(point)) return {};
    }
    const Vector3 facing = (other.transform.Position() - transform.Position()).WithY(0);
    if (facing.SqrLength() > 1e-6f) transform.SetRotation(Quaternion::LookRotation(facing.Normalized()));
    const SnapPoints& set = other.upperSnapPoints && !offset ? *other.upperSnapPoints : other.downSnapPoints;
    const Vector3 center = other.transform.TransformPoint(set.origin), place = other.World(point);
    const Vector3 outwards = (place - center).WithY(0).Normalized();
    constexpr float halfWall = 0.225f;  // metres
    const float wallDepth = type == Floor && snapFloorTilesWithoutGap ? 0 : halfWall * down;
    const Point own = GetNearestSnapPoint(center);
    const float reach = own.place.WithY(0).Length();
    return place + outwards * (wallDepth + reach) - Vector3::Up * own.place.y;
}

Vector3 BuildingComponent::PositionFloorTileEdgeToEdge(const Point& target, const BuildingComponent& other) {
    if (!target || target.northPerpendicularBuildingComponent) return {};
    const Point own = downSnapPoints.GetPointBySide(SnapPoints::GetOppositeSide(target.side));
    const Vector3 forward = other.transform.Forward().WithY(0).Normalized();
    if (!own || forward == Vector3::Zero) return {};
    transform.SetRotation(Quaternion::LookRotation(forward));
    const Vector3 right = Vector3::Cross(Vector3::Up, forward);
    const Vector3 inwards = target.side == Side::North   ? -forward
                            : target.side == Side::South ? forward
                            : target.side == Side::East  ? -right
                                                         : right;
    return other.World(target) - (World(own) - transform.Position()) + inwards * floorSeamOverlap;
}

// Puts a wall onto a wall, if there is room.
Vector3 BuildingComponent::StackOn(const BuildingComponent& other) {
    if (!other.upperSnapPoints) return {};
    const Vector3 top = other.transform.TransformPoint(other.upperSnapPoints->origin);
    const RaycastHit above = Physics().Raycast({top - Vector3::Up * 0.2f, Vector3::Up}, size.y / 2,
                                               Layer::Mask(Layer::GravyGunObject), Triggers::Ignore);
    if (above && !above.collider->transform.IsChildOf(other.transform)) return {};
    transform.SetRotation(other.transform.Rotation());
    return top;
}

// Puts a wall beside a wall: in line with it, or across its end. `local` is where the player aims, in the coordinates
// of `other`.
Vector3 BuildingComponent::JoinSide(const BuildingComponent& other, Vector3 local) {
    const Point west = other.downSnapPoints.GetPointBySide(Side::West);
    const Point east = other.downSnapPoints.GetPointBySide(Side::East);
    const Vector3 aim = other.transform.TransformPoint(local);
    const bool eastIsNearer = Vector3::Distance(other.World(east), aim) < Vector3::Distance(other.World(west), aim);
    Point anchor = eastIsNearer ? east : west;
    const Point farther = eastIsNearer ? west : east;
    const bool north = bool(anchor.northPerpendicularBuildingComponent);
    const bool south = bool(anchor.southPerpendicularBuildingComponent);
    const bool parallel = bool(anchor.parallelBuildingComponent);
    if (north && south && parallel) return {};

    const bool front = local.z > 0;
    const auto isTaken = [&](const Point& point) {
        return bool(front ? point.northPerpendicularBuildingComponent : point.southPerpendicularBuildingComponent);
    };
    bool across = false, otherEnd = false;
    if (std::abs(local.x) < 0.3f * size.x) {
        across = !north || !south;
        otherEnd = north && south;
    } else if (parallel) {
        if (north == south) return {};
        across = true;
    }
    if (across && (otherEnd || isTaken(anchor))) {
        if (farther.northPerpendicularBuildingComponent && farther.southPerpendicularBuildingComponent) return {};
        if (!isTaken(farther)) {
            anchor = farther;
            local.x = farther.place.x;
        } else if (parallel) {
            return {};
        } else {
            across = false;
        }
    }

    const Vector3 corner = other.World(anchor);
    const bool atWest = local.x < 0;
    const auto ownReach = [&](Side side, int axis) {
        return GetLocalAxisDistance(downSnapPoints.GetPointBySide(side), axis);
    };
    if (!across) {
        transform.SetRotation(other.transform.Rotation());
        const float gap = snapParallelWallsWithoutGap ? 0 : size.z;
        const Vector3 way = atWest ? transform.Right() : -transform.Right();
        return corner - way * (ownReach(atWest ? Side::East : Side::West, 0) + gap);
    }
    const Vector3 right = other.transform.Right();
    transform.SetRotation(Quaternion::LookRotation(atWest ? right : -right));
    const float depth = GetLocalAxisDistance(other.downSnapPoints.GetPointBySide(front ? Side::North : Side::South), 2);
    const float reach = ownReach(atWest ? Side::West : Side::East, 0) + depth;
    const Vector3 way = atWest ? transform.Right() : -transform.Right();
    const Vector3 place = corner + way * (front ? -reach : reach) - transform.Forward() * ownReach(Side::North, 2);
    transform.SetRotation(Quaternion::LookRotation(-transform.Forward()));
    return place;
}

Vector3 BuildingComponent::FloorAtWall(const BuildingComponent& other, const RaycastHit& hit, Vector3 local,
                                       bool lower) {
    const SnapPoints& set = lower || !other.upperSnapPoints ? other.downSnapPoints : *other.upperSnapPoints;
    const Point north = set.GetPointBySide(Side::North), south = set.GetPointBySide(Side::South);
    if ((local.z > 0 ? north : south).northPerpendicularBuildingComponent) return {};
    return DefaultPositioning(Nearest(north, south, other, hit.point), other, lower, 0);
}

Vector3 BuildingComponent::FloorAtStairs(const BuildingComponent& other, const RaycastHit& hit) {
    const Point north = other.downSnapPoints.GetPointBySide(Side::North);
    const Point south = other.downSnapPoints.GetPointBySide(Side::South);
    const auto isTaken = [](const Point& point) {
        return point.northPerpendicularBuildingComponent || point.southPerpendicularBuildingComponent;
    };
    Point chosen = Nearest(north, south, other, hit.point);
    if (chosen.side == Side::North && isTaken(north)) chosen = south;
    if (chosen.side == Side::South && isTaken(south)) chosen = north;
    return DefaultPositioning(chosen, other, true, chosen.side == Side::North ? 0.0f : 3.0f);
}

}  // namespace game
