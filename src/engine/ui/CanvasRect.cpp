#include "engine/ui/CanvasRect.h"

#include "engine/base/World.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"

namespace engine {

CanvasRect::CanvasRect(const CanvasRect& original)
    : Component(original),
      anchorMin(original.anchorMin),
      anchorMax(original.anchorMax),
      pivot(original.pivot),
      anchoredPosition(original.AnchoredPosition()),
      sizeDelta(original.sizeDelta),
      size(original.size) {}

void CanvasRect::SetAnchors(Vector2 min, Vector2 max) {
    anchoredPosition = AnchoredPosition();
    placed.reset();
    anchorMin = min;
    anchorMax = max;
    Changed();
}

void CanvasRect::SetPivot(Vector2 newPivot) {
    anchoredPosition = AnchoredPosition();
    placed.reset();
    pivot = newPivot;
    Changed();
}

Vector2 CanvasRect::AnchoredPosition() const {
    // If the transform's position was set since the last arrangement, that has moved the rectangle.
    return placed ? anchoredPosition + Vector2(transform.LocalPosition() - *placed) : anchoredPosition;
}

void CanvasRect::SetAnchoredPosition(Vector2 position) {
    if (position == AnchoredPosition()) return;
    anchoredPosition = position;
    placed.reset();
    Changed();
}

void CanvasRect::SetSizeDelta(Vector2 delta) {
    if (delta == sizeDelta) return;
    sizeDelta = delta;
    Changed();
}

void CanvasRect::Pin(Vector2 point, Vector2 position, Vector2 newSize) {
    anchorMin = anchorMax = pivot = point;
    anchoredPosition = position;
    sizeDelta = newSize;
    placed.reset();
    Changed();
}

void CanvasRect::Stretch(float left, float bottom, float right, float top) {
    anchorMin = Vector2::Zero;
    anchorMax = Vector2::One;
    pivot = {0.5f, 0.5f};
    anchoredPosition = {(left - right) / 2, (bottom - top) / 2};
    sizeDelta = {-left - right, -bottom - top};
    placed.reset();
    Changed();
}

Vector2 CanvasRect::Size() const {
    if (Canvas* canvas = GetCanvas()) canvas->Rebuild();
    return size;
}

void CanvasRect::SetSize(Vector2 newSize) { SetSizeDelta(sizeDelta + newSize - Size()); }

Rect CanvasRect::LocalRect() const {
    const Vector2 all = Size();
    return {-all.x * pivot.x, -all.y * pivot.y, all.x, all.y};
}

void CanvasRect::GetWorldCorners(Vector3 (&corners)[4]) const {
    const Rect rect = LocalRect();
    const Vector2 local[4] = {{rect.x, rect.y},
                              {rect.x, rect.y + rect.height},
                              {rect.x + rect.width, rect.y + rect.height},
                              {rect.x + rect.width, rect.y}};
    for (int i = 0; i < 4; ++i) corners[i] = transform.TransformPoint(Vector3(local[i]));
}

Vector2 CanvasRect::ScreenToLocal(Vector2 screenPoint) const {
    const Canvas* canvas = GetCanvas();
    if (canvas) const_cast<Canvas*>(canvas)->Rebuild();
    Vector3 point(screenPoint);
    if (canvas && canvas->inWorld) {
        const Camera* camera = Camera::Main();
        if (!camera) return {INFINITY, INFINITY};
        const Ray ray = camera->ScreenPointToRay(screenPoint);
        const float towards = Vector3::Dot(ray.direction, transform.Forward());
        const float distance = Vector3::Dot(transform.Position() - ray.origin, transform.Forward()) / towards;
        if (!(distance > 0) || std::abs(towards) < 1e-5f) return {INFINITY, INFINITY};
        point = ray.At(distance);
    }
    return Vector2(transform.InverseTransformPoint(point));
}

bool CanvasRect::ContainsScreenPoint(Vector2 screenPoint) const {
    return LocalRect().Contains(ScreenToLocal(screenPoint));
}

Canvas* CanvasRect::GetCanvas() const {
    Canvas* outermost = nullptr;
    for (const GameObject* object = &gameObject; object; object = object->Parent())
        if (auto* canvas = object->GetComponent<Canvas>()) outermost = canvas;
    return outermost;
}

void CanvasRect::Changed() const {
    if (Canvas* canvas = GetCanvas()) canvas->stale = true;
}

}  // namespace engine
