#pragma once

#include "engine/base/Component.h"
#include "engine/math/Vector.h"

namespace game {

// A part of a soccer map where players place nothing: all colliders of the object and below it.
class SoccerPlacementBlockZone : public Component {
public:
    bool Contains(Vector3 point) const;
};

}  // namespace game
