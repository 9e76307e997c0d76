#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

// Follows a vehicle. Whoever looks through it can swing it round; let go, it springs back behind.
class AdvancedCarCameraFollow : public Component {
public:
    Ref<Transform> target;
    Vector3 offset;                         // in the directions of the target
    float smoothTime = 0.3f;                // seconds
    float rotationSpeed = 100;              // degrees a second for each unit of drag in a usual frame
    float minYAngle = -20, maxYAngle = 60;  // degrees
    float returnSpeed = 2;                  // part of the way in a second
    bool _canReturn = true;
    float InputX = 0, InputY = 0;
    bool InputPressed = false;

    void OnEnable() override;
    void Update() override;
    void LateUpdate() override;

private:
    void SpringBack();

    Vector3 velocity;
    float currentX = 0, currentY = 0;  // degrees
    bool isRotating = false;
};

}  // namespace game::TarnwickOnline
