#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "vehicles/ai/AIConfig.h"

namespace game::Trundor {

// A path for computer drivers, drawn smoothly through waypoints. It is measured once, when it wakes.
class AIPath : public Component {
public:
    struct WaypointData {
        Ref<Transform> Point;
        float OvertakeZoneLeft = 0, OvertakeZoneRight = 0;  // metres that drivers may leave the path here to overtake
        float SpeedLimit = 0;                               // metres a second

        Vector3 position() const { return Point ? Point->Position() : Vector3(); }
    };
    struct RoutePoint {
        Vector3 Position;
        Vector3 Direction;  // direction of the path; zero beyond its end
        float OvertakeZoneLeft = 0, OvertakeZoneRight = 0, SpeedLimit = 0;
    };

    bool LoopedPath = true;
    float MaxSpeedLimit = 150;
    AIConfigRef AIConfigAsset;  // for drivers without their own
    std::vector<WaypointData> Waypoints;

    static inline Static<std::vector<Ref<AIPath>>> AIPaths;
    static inline Static<Ref<AIPath>> FirstPath;  // for drivers without their own

    float Length = 0;  // metres

    // Returns the point at this many metres from the start.
    RoutePoint GetRoutePoint(float dist) const;
    Vector3 GetRoutePosition(float dist, float& overtakeZoneLeft, float& overtakeZoneRight, float& speedLimit) const;
    static Vector3 CatmullRom(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float i);
    void CachePositionsAndDistances();
    Transform* GetLastPoint() const { return Waypoints.empty() ? nullptr : Waypoints.back().Point.Get(); }

    void Wake() override;

private:
    std::vector<Vector3> Points;
    std::vector<float> Distances;  // metres of each point from the start; a loop has its first point again at the end
};

}  // namespace game::Trundor
