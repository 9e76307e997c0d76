#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

// Follows a vehicle. The player can swing the camera round; when he lets go, it springs back behind the vehicle.
class AdvancedCarCameraFollow : public Component {
public:
    Ref<Transform> target;
    Vector3 offset;                         // in the target's coordinates
    float smoothTime = 0.3f;                // seconds
    float rotationSpeed = 100;              // degrees a second for each unit of drag in a usual frame
    float minYAngle = -20, maxYAngle = 60;  // degrees
    float returnSpeed = 2;                  // share of the remaining way, per second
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
