#include "online/session/bl_RoomCamera.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "online/session/bl_GameInput.h"
#include "world/MapBarrier.h"

namespace game::TarnwickOnline {

void bl_RoomCamera::Wake() {
    startPosition = transform.LocalPosition();
    startRotation = transform.LocalRotation();
    defaultFov = GetComponent<Camera>()->fieldOfView;
}

void bl_RoomCamera::Update() {
    if (BlockSelfMovement) return;
    if (mode == CameraMode::Spectator)
        Fly();
    else if (autoRotation)
        transform.SetRotation(Quaternion::Euler(0, rotationSpeed * Time().Delta(), 0) * transform.Rotation());
}

void bl_RoomCamera::Fly() {
    const float time = Time().Delta();
    rotationX += bl_GameInput::MouseX() * cameraSensitivity * time;
    rotationY = std::clamp(rotationY + bl_GameInput::MouseY() * cameraSensitivity * time, -90.0f, 90.0f);
    transform.SetLocalRotation(Quaternion::Euler(-rotationY, rotationX, 0));
    const bool fast = Input().Held(Key::LeftShift) || Input().Held(Key::RightShift);
    const bool slow = Input().Held(Key::LeftCtrl) || Input().Held(Key::RightCtrl);
    const float speed = normalMoveSpeed * (fast ? fastMoveFactor : slow ? slowMoveFactor : 1);
    const float climb = (Input().Held(Key::Q) ? climbSpeed : 0) - (Input().Held(Key::E) ? climbSpeed : 0);
    const Vector3 way{bl_GameInput::Horizontal() * speed, climb, bl_GameInput::Vertical() * speed};
    transform.SetPosition(transform.Position() + transform.Rotation() * way * time);
}

void bl_RoomCamera::LookDownAt(Vector3 place) {
    const Vector3 middle = place + Vector3::Up;
    Vector3 eye = middle + Vector3(0, 2.5f, 0) - transform.Forward().WithY(0).Normalized() * 4;
    if (const RaycastHit wall = FindWall(middle, eye)) eye = Vector3::Lerp(middle, wall.point, 0.9f);
    transform.SetPose(eye, Quaternion::LookRotation(middle - eye));
}

void bl_RoomCamera::ResetCamera() {
    mode = CameraMode::MapPreview;
    if (gameObject.ActiveInHierarchy()) {
        StartRoutine(BlendBack());
        return;
    }
    transform.SetLocalPose(startPosition, startRotation);
    GetComponent<Camera>()->fieldOfView = defaultFov;
}

Routine bl_RoomCamera::BlendBack() {
    auto& camera = *GetComponent<Camera>();
    for (float part = 0; part < 1;) {
        co_await NextFrame();
        part = std::min(part + 2 * Time().Delta(), 1.0f);
        transform.SetLocalPose(Vector3::Lerp(transform.LocalPosition(), startPosition, part),
                               Quaternion::Slerp(transform.LocalRotation(), startRotation, part));
        camera.fieldOfView += (defaultFov - camera.fieldOfView) * part;
    }
}

}  // namespace game::TarnwickOnline
