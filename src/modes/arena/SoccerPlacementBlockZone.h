#pragma once

#include "engine/base/Component.h"
#include "engine/math/Vector.h"

namespace game {

// A part of a soccer map where players can't place anything: the volume of all colliders of this object and its
// children.
class SoccerPlacementBlockZone : public Component {
public:
    bool Contains(Vector3 point) const;
};

}  // namespace game
