#pragma once

#include "engine/base/Component.h"
#include "engine/physics/Collider.h"

namespace game {

// Where others aim when they aim at the player.
class CharacterTargetRay : public Component {
public:
    Ref<GameObject> targetObj;

    Transform* CurrentTargetPoint() const { return targetObj ? &targetObj->GetTransform() : &transform; }
};

// A zone in which only actors up to a height hunt the player: taller ones do not fit.
class ClampUnitHeightTrigger : public Component {
public:
    float maxHeight = 2.5f;  // metres

    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
};

// Turns the drag of the look area into the angles of a camera rig.
class CharacterCameraController : public Component {
public:
    Vector2 mouseDelta;
    float TargetManualRotationAngle = 0;  // degrees
    float TargetVerticalRotation = 0;     // degrees, -90 to 90

    void LateUpdate() override;
};

// Keeps a camera at one height.
class CustomLockCameraY : public Component {
public:
    float m_YPosition = 10;

    void LateUpdate() override;
};

// Spins the barrels of a minigun while the player fires.
class MiniGunRotator : public Component {
public:
    float maxSpeedRot = 360;  // degrees a second
    float accelerTime = 1;    // seconds from rest to full speed
    bool rotate = false;      // spins without fire

    void Update() override;

private:
    float currentSpeed = 0;
};

}  // namespace game
