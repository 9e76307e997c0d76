#include "vehicles/ai/AIPath.h"

#include <algorithm>
#include <cmath>

#include "engine/math/MathHelpers.h"

namespace game::Trundor {

void AIPath::Wake() {
    std::erase_if(*AIPaths, [](const auto& path) { return !path; });
    if (AIPaths->empty()) FirstPath = Ref<AIPath>(this);
    AIPaths->emplace_back(this);
    for (WaypointData& point : Waypoints) point.SpeedLimit = std::clamp(point.SpeedLimit, 0.0f, MaxSpeedLimit);
    if (Waypoints.size() > 1) CachePositionsAndDistances();
}

void AIPath::CachePositionsAndDistances() {
    Points.clear();
    Distances.clear();
    float sum = 0;
    for (size_t i = 0; i < Waypoints.size(); ++i) {
        Points.push_back(Waypoints[i].position());
        Distances.push_back(sum);
        sum += Vector3::Distance(Waypoints[i].position(), Waypoints[(i + 1) % Waypoints.size()].position());
    }
    if (LoopedPath) {
        Points.push_back(Points.front());
        Distances.push_back(sum);
    }
    Length = Distances.back();
}

AIPath::RoutePoint AIPath::GetRoutePoint(float dist) const {
    RoutePoint point;
    point.Position = GetRoutePosition(dist, point.OvertakeZoneLeft, point.OvertakeZoneRight, point.SpeedLimit);
    float ignored;
    point.Direction = (GetRoutePosition(dist + 0.1f, ignored, ignored, ignored) - point.Position).Normalized();
    return point;
}

Vector3 AIPath::GetRoutePosition(float dist, float& overtakeZoneLeft, float& overtakeZoneRight,
                                 float& speedLimit) const {
    if (Points.size() < 2) {
        const WaypointData only = Waypoints.empty() ? WaypointData() : Waypoints.front();
        overtakeZoneLeft = only.OvertakeZoneLeft;
        overtakeZoneRight = only.OvertakeZoneRight;
        speedLimit = only.SpeedLimit;
        return only.position();
    }
    dist = LoopedPath ? std::clamp(dist - Length * std::floor(dist / Length), 0.0f, Length) : std::min(dist, Length);
    const int next = int(std::ranges::upper_bound(Distances, dist) - Distances.begin());
    const int count = int(Waypoints.size()), known = int(Distances.size());
    const int p1 = (next + count - 1) % count, p2 = next % count;
    const float part = Math::InverseLerp(Distances[p1], Distances[next % known], dist);
    const auto between = [&](float WaypointData::*value) {
        return Math::Lerp(Waypoints[p1].*value, Waypoints[p2].*value, part);
    };
    overtakeZoneLeft = between(&WaypointData::OvertakeZoneLeft);
    overtakeZoneRight = between(&WaypointData::OvertakeZoneRight);
    speedLimit = between(&WaypointData::SpeedLimit);
    const int p0 = LoopedPath ? (next + count - 2) % count : std::max(next - 2, 0) % count;
    const int p3 = LoopedPath ? (next + 1) % count : std::min(next + 1, known - 1);
    return CatmullRom(Points[p0], Points[p1], Points[p2], Points[p3], part);
}

Vector3 AIPath::CatmullRom(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float i) {
    return (p1 * 2 + (p2 - p0) * i + (p0 * 2 - p1 * 5 + p2 * 4 - p3) * i * i +
            (p1 * 3 - p0 - p2 * 3 + p3) * i * i * i) *
           0.5f;
}

}  // namespace game::Trundor
