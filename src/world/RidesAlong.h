#pragma once

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"

namespace game {

// Lets a patch of fire or water that was laid on a train or lift move with it. The patch faces away from the floor.
class RidesAlong : public Component {
public:
    void OnEnable() override;
    void Update() override;

private:
    Ref<Transform> floor;  // null on ground that stands still
    Vector3 place;         // in the floor's coordinates
};

}  // namespace game
