#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"

namespace game {

// Where things may fall from the sky onto a map.
class MapBounds : public Component {
public:
    std::vector<Bounds> areas;            // in the world
    std::vector<Ref<Transform>> _points;  // fixed ones, which are used in place of the areas when that is set
    bool _useFixedPoints = false;
    float _defaultHeight = 100;  // metres, of all points

    // Mostly one with nothing tall below it.
    Vector3 GetRandomPoint() const;

private:
    Vector3 GetRandomFixedPoint() const;
    Vector3 CalculateRandomPoint() const;
    static bool HasObstacle(Vector3 point, float height);
};

}  // namespace game
