#pragma once

#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune {

// Checks whether a wall is right in front of the player's eyes.
class WallAvoidance : public Component {
public:
    Ref<Transform> playerCamera;
    float distance = 1, radius = 0.5f;
    uint32_t layerMask = 1;

    bool HasWall() const { return hasWall; }

    void Update() override;

private:
    bool hasWall = false;
};

}  // namespace game::Ombrevo::Kestrune
