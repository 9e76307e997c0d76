#pragma once

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"

namespace game::TarnwickOnline {

// Shows the map while the own player has no body: it turns slowly over it, or he flies about with it. Angles are in
// degrees.
class bl_RoomCamera : public Singleton<bl_RoomCamera> {
public:
    enum class CameraMode { MapPreview, Spectator };

    bool BlockSelfMovement = false;
    bool autoRotation = true;
    float rotationSpeed = 4;  // a second
    float cameraSensitivity = 90;
    float climbSpeed = 4, normalMoveSpeed = 10;  // metres a second
    float slowMoveFactor = 0.25f, fastMoveFactor = 3;

    CameraMode GetCameraMode() const { return mode; }
    void SetCameraMode(CameraMode newMode) { mode = newMode; }
    void SetActive(bool active) { gameObject.SetActive(active); }
    void LookDownAt(Vector3 place);  // from a few metres, as far as walls allow
    void ResetCamera();              // back over the map, in half a second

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
