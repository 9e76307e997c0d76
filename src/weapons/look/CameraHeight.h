#pragma once

#include "engine/base/Component.h"

namespace engine {
class CharacterController;
}

namespace game::Ombrevo::Kestrune {

// Moves the camera to the player's eye height while he crouches down or stands up.
class CameraHeight : public Component {
public:
    Ref<CharacterController> characterController;
    float interpolationSpeed = 12;
    float height = 1.8f;  // current height in metres

    void Update() override;
};

}  // namespace game::Ombrevo::Kestrune
