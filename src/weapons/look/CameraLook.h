#pragma once

#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune {

class CharacterBehaviour;

// Turns the player's body sideways and his camera, on which this component is, up and down.
class CameraLook : public Component {
public:
    Vector2 sensitivity{1, 1};  // degrees for one unit of look input; x: sideways, y: up and down
    Vector2 yClamp{-60, 60};    // lowest and highest pitch; looking down is positive
    bool smooth = false;
    float interpolationSpeed = 25;

    // The body turns at once. With `smooth` the camera follows.
    void SetRotation(Quaternion camera, Quaternion body);

    void Start() override;
    void LateUpdate() override;

protected:
    Quaternion Clamp(Quaternion rotation) const;
    CharacterBehaviour* PlayerCharacter();

    Quaternion rotationCharacter, rotationCamera;  // the rotations that body and camera are turned to

private:
    Ref<CharacterBehaviour> playerCharacter;
};

}  // namespace game::Ombrevo::Kestrune
