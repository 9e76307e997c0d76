#pragma once

#include <deque>

#include "engine/base/Transform.h"
#include "engine/math/Quaternion.h"

namespace game {
class CameraFieldOfView;
}

namespace game::TarnwickOnline {

// Turns a player's body left and right and his view up and down. Angles are in degrees. When something else turns the
// body, such as a train that carries the player, that turn is kept.
class MouseLook {
public:
    Vector2 VerticalLimits{-90, 90};   // looking down is positive
    bool onlyCameraTransform = false;  // the player turns only the camera, not his body
    bool useSmoothing = true;
    int framesOfSmoothing = 5;
    bool InvertVertical = false, InvertHorizontal = false;

    void Init(Transform& characterBody, Transform& camera);
    void FetchSettings();
    void UpdateLook();  // follows the mouse or the look area on the screen
    void Move(float inputX, float inputY);
    void Update();  // called every frame
    // Looks the same way as `reference`: at once with `extrapolate`, otherwise with the next movement of the mouse.
    void LookAt(const Transform& reference, bool extrapolate) { LookAlong(reference.Rotation(), extrapolate); }
    void LookAlong(Quaternion view, bool extrapolate = true);
    void SetTiltAngle(float angle) { tiltTarget = angle; }
    // Adds an angle to the view up or down; CombineVerticalOffset makes it a part of the view.
    void SetVerticalOffset(float amount) { verticalOffset = amount; }
    void CombineVerticalOffset();
    void ClampHorizontalRotation(float min, float max);
    void UnClampHorizontal() { clampsHorizontally = false; }
    void PortBodyOrientationToCamera();  // ends `onlyCameraTransform`: the body turns to where the camera looks
    float VerticalAngle() const { return pitch; }

private:
    // The mean of the last inputs.
    class Smoothing {
    public:
        float Add(float input, int frames);

    private:
        std::deque<float> window;
        float last = 0;
    };

    void FollowOthers();
    void ClampPitch();
    void Apply();

    Ref<Transform> m_CharacterBody, m_CameraTransform;
    Ref<CameraFieldOfView> view;
    float yaw = 0, pitch = 0;
    float cameraYaw = 0;   // turn of the camera relative to the body
    float appliedYaw = 0;  // the yaw that the body has now
    float tiltValue = 0, tiltTarget = 0, verticalOffset = 0;
    bool clampsHorizontally = false;
    Vector2 horizontalLimits{-360, 360};
    Smoothing smoothX, smoothY;
};

}  // namespace game::TarnwickOnline
