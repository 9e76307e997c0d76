#pragma once

#include "engine/base/Transform.h"
#include "engine/math/Quaternion.h"

namespace game::TarnwickOnline {

// Turns a player's body left and right and his view up and down. Angles are in degrees.
class MouseLook {
public:
    Vector2 VerticalLimits{-90, 90};
    bool onlyCameraTransform = false;  // the body stays as it is

    void Init(Transform& characterBody, Transform& camera);
    void UpdateLook();  // by what the player does with the mouse or the look area
    void Update();      // every frame
    // As this one looks; at once, or with the next frame.
    void LookAt(const Transform& reference, bool extrapolate);
    void SetTiltAngle(float angle);
    // Lays a turn over the view, and makes it a part of it.
    void SetVerticalOffset(float amount);
    void CombineVerticalOffset();
    void ClampHorizontalRotation(float min, float max);
    void UnClampHorizontal();
    void PortBodyOrientationToCamera();
    float VerticalAngle() const;

private:
    Ref<Transform> m_CharacterBody, m_CameraTransform;
    float yaw = 0, pitch = 0;  // looking down is positive
};

}  // namespace game::TarnwickOnline
