#include "scene/MapBounds.h"

#include "engine/base/RandomSource.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

Vector3 MapBounds::GetRandomPoint() const {
    if (_useFixedPoints || areas.empty()) return GetRandomFixedPoint();
    Vector3 point = CalculateRandomPoint();
    for (int i = 0; i < 30 && HasObstacle(point, _defaultHeight); ++i) point = CalculateRandomPoint();
    return point;
}

Vector3 MapBounds::GetRandomFixedPoint() const {
    if (_points.empty()) return transform.Position().WithY(_defaultHeight);
    const auto& chosen = _points[size_t(Random().Range(0, int(_points.size())))];
    const float x = Random().Range(-5.0f, 5.0f);
    return (chosen->Position() + Vector3(x, 0, Random().Range(-5.0f, 5.0f))).WithY(_defaultHeight);
}

Vector3 MapBounds::CalculateRandomPoint() const {
    const Bounds& area = areas[size_t(Random().Range(0, int(areas.size())))];
    const float x = area.center.x + Random().Range(-area.extents.x, area.extents.x);
    return {x, _defaultHeight, area.center.z + Random().Range(-area.extents.z, area.extents.z)};
}

// Whether something below the point is taller than about a third of its height.
bool MapBounds::HasObstacle(Vector3 point, float height) {
    return bool(Physics().Raycast({point, Vector3::Down}, 0.7f * height));
}

}  // namespace game
