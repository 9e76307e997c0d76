#pragma once

#include "engine/base/Component.h"

namespace engine {
class CharacterController;
}

namespace game::Ombrevo::Kestrune {

// Keeps the camera at eye height while the player crouches and rises.
class CameraHeight : public Component {
public:
    Ref<CharacterController> characterController;
    float interpolationSpeed = 12;
    float height = 1.8f;  // metres, now

    void Update() override;
};

}  // namespace game::Ombrevo::Kestrune
