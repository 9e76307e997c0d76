#pragma once

#include <optional>

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"
#include "engine/math/Quaternion.h"

namespace game::TarnwickOnline {

// A part of a map in which players, or those who fight them, come into the game.
class SpawnArea : public Component {
public:
    Bounds bounds;

    // Returns a random place on free ground.
    Vector3 GetPoint() const;
    Quaternion GetRotation() const { return transform.Rotation(); }

private:
    std::optional<Vector3> GroundNear(Vector3 point) const;
};

}  // namespace game::TarnwickOnline
