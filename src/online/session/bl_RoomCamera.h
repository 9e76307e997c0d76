#pragma once

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"

namespace game::TarnwickOnline {

// Shows the map while this device's player has no body: the camera turns slowly over the map, or the player flies about
// with it. Angles are in degrees.
class bl_RoomCamera : public Singleton<bl_RoomCamera> {
public:
    enum class CameraMode { MapPreview, Spectator };

    bool BlockSelfMovement = false;
    bool autoRotation = true;
    float rotationSpeed = 4;  // degrees a second
    float cameraSensitivity = 90;
    float climbSpeed = 4, normalMoveSpeed = 10;  // metres a second
    float slowMoveFactor = 0.25f, fastMoveFactor = 3;

    CameraMode GetCameraMode() const { return mode; }
    void SetCameraMode(CameraMode newMode) { mode = newMode; }
    void SetActive(bool active) { gameObject.SetActive(active); }
    void LookDownAt(Vector3 place);  // from a few metres above, or from nearer where walls are in the way
    void ResetCamera();              // moves back over the map, in half a second

    void Wake() override;
    void Update() override;

private:
    void Fly();
    Routine BlendBack();

    CameraMode mode = CameraMode::MapPreview;
    float rotationX = 0, rotationY = 0;
    Vector3 startPosition;
    Quaternion startRotation;
    float defaultFov = 60;
};

}  // namespace game::TarnwickOnline
