#pragma once

#include "engine/base/Component.h"

namespace engine {
class CharacterController;
}

namespace game::Ombrevo::Kestrune {

// Keeps the camera at the player's eye height: it glides while he crouches down, stands up or climbs stairs.
class CameraHeight : public Component {
public:
    Ref<CharacterController> characterController;
    float interpolationSpeed = 12;
    float height = 1.8f;  // current height in metres

    void LateUpdate() override;  // after he has moved
};

}  // namespace game::Ombrevo::Kestrune
