#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"

namespace game {

// The places of a map above which things may fall from the sky.
class MapBounds : public Component {
public:
    std::vector<Bounds> areas;            // in world space
    std::vector<Ref<Transform>> _points;  // fixed places, used instead of `areas` if _useFixedPoints is set
    bool _useFixedPoints = false;
    float _defaultHeight = 100;  // height of all returned points in metres

    // Returns a random point in the sky. It tries 30 times to find one with nothing tall below it.
    Vector3 GetRandomPoint() const;

private:
    Vector3 GetRandomFixedPoint() const;
    Vector3 CalculateRandomPoint() const;
    static bool HasObstacle(Vector3 point, float height);
};

}  // namespace game
