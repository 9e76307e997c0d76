#include "modes/arena/SoccerPlacementBlockZone.h"

#include <algorithm>

#include "engine/physics/Collider.h"

namespace game {

bool SoccerPlacementBlockZone::Contains(Vector3 point) const {
    return std::ranges::any_of(GetComponentsInChildren<Collider>(), [&](const Collider* part) {
        return part->Enabled() && part->GetBounds().Contains(point) &&
               Vector3::Distance(part->ClosestPoint(point), point) <= 0.01f;
    });
}

}  // namespace game
