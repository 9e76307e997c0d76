#include "engine/render/Camera.h"

#include <cmath>
#include <utility>

#include "engine/base/Transform.h"
#include "engine/render/Frustum.h"
#include "engine/render/Graphics.h"

namespace engine {

Camera* Camera::Main() {
    Camera* main = nullptr;
    for (Camera* camera : All())
        if (camera->IsActiveAndEnabled() && camera->Tag() == "MainCamera" && (!main || camera->Id() < main->Id()))
            main = camera;
    return main;
}

Camera* Camera::OnScreen() {
    Camera* last = nullptr;
    for (Camera* camera : All()) {
        const bool clears = camera->clear == Clear::Sky || camera->clear == Clear::Color;
        const bool fills = clears && !camera->target && camera->viewport.width >= 1 && camera->viewport.height >= 1;
        if (!fills || !camera->IsActiveAndEnabled() || camera->IsDestroying()) continue;
        if (!last || std::pair(camera->depth, camera->Id()) > std::pair(last->depth, last->Id())) last = camera;
    }
    return last;
}

Vector2 Camera::PictureSize() const {
    return target ? Vector2(float(target->Width()), float(target->Height())) : Graphics().ScreenSize();
}

Matrix4 Camera::ViewMatrix() const { return Matrix4::View(transform.Position(), transform.Rotation()); }

float Camera::Aspect() const {
    const Vector2 size = PictureSize() * viewport.Size();
    return size.y > 0 ? size.x / size.y : 1;
}

Matrix4 Camera::ProjectionMatrix() const {
    return Matrix4::Perspective(fieldOfView, Aspect(), nearDistance, farDistance);
}

Ray Camera::ViewportPointToRay(Vector2 point) const {
    const Vector3 onNearPlane = ViewportToWorldPoint({point.x, point.y, nearDistance});
    return {onNearPlane, (onNearPlane - transform.Position()).Normalized()};
}

Vector3 Camera::ViewportToWorldPoint(Vector3 point) const {
    const float reach = std::tan(fieldOfView * DegreesToRadians / 2) * point.z;
    const Vector3 inView{(point.x * 2 - 1) * reach * Aspect(), (point.y * 2 - 1) * reach, point.z};
    return transform.Position() + transform.Rotation() * inView;
}

Vector3 Camera::WorldToViewportPoint(Vector3 point) const {
    const Vector3 inView = transform.Rotation().Inverse() * (point - transform.Position());
    const float reach = std::tan(fieldOfView * DegreesToRadians / 2) * (inView.z == 0 ? 1e-6f : inView.z);
    return {(inView.x / (reach * Aspect()) + 1) / 2, (inView.y / reach + 1) / 2, inView.z};
}

// Screen points count from the corner of the whole picture, viewport points from the corner of the camera's part of it.

Vector3 Camera::ToViewport(Vector3 screenPoint) const {
    const Vector2 size = PictureSize();
    return {(screenPoint.x / size.x - viewport.x) / viewport.width,
            (screenPoint.y / size.y - viewport.y) / viewport.height, screenPoint.z};
}

Ray Camera::ScreenPointToRay(Vector2 point) const { return ViewportPointToRay(Vector2(ToViewport(Vector3(point)))); }

Vector3 Camera::ScreenToWorldPoint(Vector3 point) const { return ViewportToWorldPoint(ToViewport(point)); }

Vector3 Camera::WorldToScreenPoint(Vector3 point) const {
    const Vector3 inView = WorldToViewportPoint(point);
    const Vector2 size = PictureSize();
    return {(viewport.x + inView.x * viewport.width) * size.x, (viewport.y + inView.y * viewport.height) * size.y,
            inView.z};
}

void Camera::Draw() const { Graphics().DrawNow(*this); }

bool Camera::Sees(const Bounds& bounds) const { return Frustum(ProjectionMatrix() * ViewMatrix()).Sees(bounds); }

}  // namespace engine
