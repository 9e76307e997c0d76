#include "modes/party/steal/SAB_RectBoundsChecker.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/Log.h"
#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "modes/party/steal/SAB_CageController.h"
#include "player/LocalPlayer.h"

namespace game::Logic::StealMode {

Vector2 SAB_RectBoundsChecker::Project(Vector3 point) const {
    return {point.x, _plane == PlaneMode::XY ? point.y : point.z};
}

Vector3 SAB_RectBoundsChecker::Unproject(Vector2 point, float otherAxis) const {
    return _plane == PlaneMode::XY ? Vector3(point.x, point.y, otherAxis) : Vector3(point.x, otherAxis, point.y);
}

Rect SAB_RectBoundsChecker::GetRect() const {
    const Vector2 corner = Project(_center) - _size / 2;
    return {corner.x, corner.y, _size.x, _size.y};
}

bool SAB_RectBoundsChecker::IsOnEdge(Vector2 point, const Rect& rect, float tolerance) {
    const auto near = [&](float a, float b) { return std::abs(a - b) <= tolerance; };
    const auto between = [&](float value, float from, float length) {
        return value >= from - tolerance && value <= from + length + tolerance;
    };
    return (between(point.y, rect.y, rect.height) && (near(point.x, rect.x) || near(point.x, rect.x + rect.width))) ||
           (between(point.x, rect.x, rect.width) && (near(point.y, rect.y) || near(point.y, rect.y + rect.height)));
}

bool SAB_RectBoundsChecker::IsInsidePoint(Vector3 point) const {
    const Rect rect = GetRect();
    const Vector2 at = Project(point);
    const bool inside = at.x >= rect.x && at.x < rect.x + rect.width && at.y >= rect.y && at.y < rect.y + rect.height;
    return inside || IsOnEdge(at, rect, edge);
}

std::optional<Bounds> SAB_RectBoundsChecker::TryGetWorldAABB(const Transform& target) {
    if (const auto* collider = target.GetComponentInChildren<Collider>()) return collider->GetBounds();
    if (const auto* renderer = target.GetComponentInChildren<Renderer>()) return renderer->GetBounds();
    return {};
}

bool SAB_RectBoundsChecker::IsTargetInside() const {
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player || !_playerGate || !_playerGate->Locked) return false;
    const Transform& target = player->TargetTransform();
    if (_useTargetBounds)
        if (const auto box = TryGetWorldAABB(target)) return IsInsidePoint(box->Min()) && IsInsidePoint(box->Max());
    return IsInsidePoint(target.Position());
}

void SAB_RectBoundsChecker::Update() {
    const bool inside = IsTargetInside();
    if (std::exchange(_wasInside, inside) == inside) return;
    (inside ? _onEnter : _onExit)();
    Log::Info(inside ? "[RectBoundsChecker] Target entered bounds." : "[RectBoundsChecker] Target exited bounds.");
}

void SAB_RectBoundsChecker::SetBounds(Vector3 center, Vector2 size) {
    _center = center;
    _size = {std::abs(size.x), std::abs(size.y)};
}

void SAB_RectBoundsChecker::SetBoundsByCorners(Vector3 a, Vector3 b) {
    const Vector2 from = Project(a), to = Project(b);
    SetBounds(Unproject((from + to) / 2, _plane == PlaneMode::XY ? a.z : a.y), to - from);
}

}  // namespace game::Logic::StealMode
