#pragma once

#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune {

// The player in first person: walks, runs, jumps, looks, and pushes what he runs into.
class Walker : public Component {
public:
    Ref<Camera> camera;      // at eye height below the character
    float walkSpeed = 4.5f;  // metres a second
    float runSpeed = 8;
    float jumpSpeed = 6;
    float lookDegrees = 0.15f;  // a pixel of mouse motion
    float pushForce = 25;       // newtons a metre a second

    void Update() override;
    void OnControllerHit(const ControllerHit& hit) override;

private:
    void Look();
    void Walk();

    float pitch = 0;
    float fallSpeed = 0;
};

}  // namespace game::Ombrevo::Kestrune
